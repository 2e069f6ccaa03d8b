// The enumerations of the local GraphQL interface, in the schema's order.

export enum AlwaysOnTopLevel {
  NORMAL = 'NORMAL',
  FLOATING = 'FLOATING',
  TORN_OFF_MENU = 'TORN_OFF_MENU',
  MODAL_PANEL = 'MODAL_PANEL',
  MAIN_MENU = 'MAIN_MENU',
  STATUS = 'STATUS',
  POP_UP_MENU = 'POP_UP_MENU',
  SCREEN_SAVER = 'SCREEN_SAVER',
}

export enum DriverHeaderMode {
  NONE = 'NONE',
  OBC_LIVE_TIMING = 'OBC_LIVE_TIMING',
  DRIVER_HEADER = 'DRIVER_HEADER',
}

/** What a player window shows. Not the setting `playerType`, which chooses the engine. */
export enum PlayerType {
  ADDITIONAL = 'ADDITIONAL',
  OBC = 'OBC',
}

export enum SubscriptionType {
  F1TV_PREMIUM = 'F1TV_PREMIUM',
  F1TV_PRO = 'F1TV_PRO',
  F1TV_ACCESS = 'F1TV_ACCESS',
  F1_ACCESS = 'F1_ACCESS',
}
