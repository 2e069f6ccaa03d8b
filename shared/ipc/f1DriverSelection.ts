export enum F1DriverSelectionChannel {
  SET = 'f1-driver-selection:set',
  SUBSCRIBE = 'f1-driver-selection:subscribe',
  UNSUBSCRIBE = 'f1-driver-selection:unsubscribe',
  PUBLISH = 'f1-driver-selection:publish',
}

export interface F1DriverSelectionRequests {
  [F1DriverSelectionChannel.SET]: (selection: unknown) => void
  [F1DriverSelectionChannel.SUBSCRIBE]: () => void
  [F1DriverSelectionChannel.UNSUBSCRIBE]: () => void
}

export interface F1DriverSelectionEvents {
  [F1DriverSelectionChannel.PUBLISH]: (selection: unknown) => void
}
