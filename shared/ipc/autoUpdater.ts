export enum AutoUpdaterChannel {
  CHECK_FOR_UPDATES = 'f1rv:auto-updater:check-for-updates',
  GET_DOWNLOADED_UPDATE = 'f1rv:auto-updater:get-downloaded-update',
  GET_UPDATE_AVAILABLE = 'f1rv:auto-updater:get-update-available',
  QUIT_AND_INSTALL = 'f1rv:auto-updater:quit-and-install',
}

export interface AutoUpdaterRequests {
  [AutoUpdaterChannel.CHECK_FOR_UPDATES]: () => unknown
  [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => unknown
  [AutoUpdaterChannel.GET_UPDATE_AVAILABLE]: () => boolean
  [AutoUpdaterChannel.QUIT_AND_INSTALL]: () => void
}
