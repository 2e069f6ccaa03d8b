/**
 * Types the requests that take an update from the check through the download to the install.
 */
export enum AutoUpdaterChannel {
  CHECK_FOR_UPDATES = 'f1rv:auto-updater:check-for-updates',
  GET_DOWNLOADED_UPDATE = 'f1rv:auto-updater:get-downloaded-update',
  GET_UPDATE_AVAILABLE = 'f1rv:auto-updater:get-update-available',
  QUIT_AND_INSTALL = 'f1rv:auto-updater:quit-and-install',
}

export interface UpdateRelease {
  readonly releaseName: string
  readonly releaseNotes: string
  /**
   * A real `Date`, so the transport has to preserve it; JSON would turn it into a string.
   */
  readonly releaseDate: Date
  readonly updateURL: string
}

export interface AutoUpdaterRequests {
  /** Answers once the download is complete; nothing when no update is found. */
  [AutoUpdaterChannel.CHECK_FOR_UPDATES]: () => UpdateRelease | undefined
  /**
   * `undefined` is a regular answer, so callers need a path for having no release.
   */
  [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => UpdateRelease | undefined
  [AutoUpdaterChannel.GET_UPDATE_AVAILABLE]: () => boolean
  [AutoUpdaterChannel.QUIT_AND_INSTALL]: () => void
}
