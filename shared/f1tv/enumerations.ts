/** The player that a playback request asks for. */
export enum F1TVPlayer {
  PLAYER_BM = 'player_bm',
  PLAYER_TM = 'player_tm',
  PLAYER_TM_SINGLE = 'player_tm_single',
}

/** What a feed shows: an ordinary picture, a driver's on-board camera, or timing. */
export enum AdditionalStreamType {
  Additional = 'additional',
  Obc = 'obc',
  LiveTiming = 'live-timing',
}

/** Whether a row of a page came from the service, or was put together by our pages. */
export enum TopContainerType {
  Local = 'LOCAL',
  Remote = 'REMOTE',
}

export enum VideoType {
  Empty = '',
  MeetingSession = 'meetingSession',
  Meetings = 'meetings',
}

/** The device formats, which the content API takes as a segment of its paths. */
export enum AvailableAlso {
  BigScreenDash = 'BIG_SCREEN_DASH',
  BigScreenHLS = 'BIG_SCREEN_HLS',
  MobileDash = 'MOBILE_DASH',
  MobileHLS = 'MOBILE_HLS',
  TabletDash = 'TABLET_DASH',
  TabletHLS = 'TABLET_HLS',
  WebDash = 'WEB_DASH',
  WebHLS = 'WEB_HLS',
}

/** An item's content subtype. */
export enum TSubtype {
  Analysis = 'ANALYSIS',
  Documentary = 'DOCUMENTARY',
  ExtendedHighlights = 'EXTENDED HIGHLIGHTS',
  Feature = 'FEATURE',
  Highlights = 'HIGHLIGHTS',
  Launcher = 'LAUNCHER',
  Meeting = 'MEETING',
  PressConference = 'PRESS CONFERENCE',
  RaceHighlights = 'RACE HIGHLIGHTS',
  Replay = 'REPLAY',
  Show = 'SHOW',
}

export enum TopContainerKey {
  OnTitleClick = 'onTitleClick',
}

export enum ActionLayout {
  HorizontalThumbnail = 'horizontal_thumbnail',
}

export enum TopContainerTargetType {
  WallPage = 'WALL_PAGE',
}

export enum ContentContainerKey {
  OnClick = 'onClick',
}

/** Where the action of an item leads; `FreeText` leads nowhere. */
export enum ContentContainerTargetType {
  DetailsPage = 'DETAILS_PAGE',
  Page = 'PAGE',
  FreeText = 'FREE_TEXT',
}

export enum BundleSubtype {
  Meeting = 'MEETING',
  Year = 'YEAR',
}

export enum BundleType {
  Bundle = 'BUNDLE',
  GroupOfBundles = 'GROUP_OF_BUNDLES',
}

export enum EventLayout {
  ContentItem = 'CONTENT_ITEM',
}

export enum TopContainerContentSubtype {
  LiveEvent = 'LIVE_EVENT',
  Show = 'SHOW',
}

export enum PackageName {
  F1Live = 'F1_Live',
  F2Live = 'F2_Live',
  F3Live = 'F3_Live',
  PSCLive = 'PSC_Live',
  ProOnly = 'Pro_Only',
  Vip = 'VIP',
  VOD = 'VOD',
  VODExtended = 'VOD_Extended',
  VODRow = 'VOD_ROW',
  VODWseries = 'VOD_WSERIES',
  VODWseriesEXT = 'VOD_WSERIES_EXT',
}

export enum PackageType {
  Svod = 'SVOD',
}
