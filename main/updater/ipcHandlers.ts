/*
 * Runs the platform's updater at the pages' request and remembers what it reports. A check builds
 * the feed from the configuration, hands it to the updater and waits for an event that settles it.
 * Listeners of two lifetimes work side by side: those of the registration keep the state that
 * pages read, and those of a single check settle its promise and then go. An install goes ahead
 * only once a download has been recorded.
 */
import { app, autoUpdater } from 'electron'
import { AutoUpdaterChannel, type UpdateRelease } from '../../shared/ipc/autoUpdater.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { globalConfig } from '../config/store.ts'
import { handleRequest } from '../ipc/requests.ts'
import { getFeedPlatformKey, getUpdateFeed } from './updateFeed.ts'

/** Offers the platform's updater to the pages, which decide when to check and when to install. */
export function registerAutoUpdaterIPCHandlers(): Remover {
  // A newer download replaces this, while a later check that finds nothing leaves it, so the
  // recorded release can still be installed.
  let downloadedUpdate: UpdateRelease | undefined
  let isUpdateAvailable = false
  let runningCheck: Promise<UpdateRelease | undefined> | undefined

  /** The platform's updater fails when it is asked again during a check or a download. */
  function shareCheck(): Promise<UpdateRelease | undefined> {
    // `finally` calls back in a later microtask, so the field is cleared after this assignment
    // even when the check fails at once. A failure clears it too, and the next request starts a
    // new check.
    runningCheck ??= checkForUpdates().finally(() => {
      runningCheck = undefined
    })
    return runningCheck
  }

  function quitAndInstall(): void {
    if (!downloadedUpdate) return
    // The installer starts the new version while this one is still ending.
    app.releaseSingleInstanceLock()
    autoUpdater.quitAndInstall()
  }

  // Node throws an `error` event that has no listener, so one stays registered between checks as
  // well.
  return joinRemovers(
    listen('error', logFailure),
    listen('update-available', () => {
      isUpdateAvailable = true
    }),
    onDownloaded((release) => {
      isUpdateAvailable = true
      downloadedUpdate = release
    }),
    listen('update-not-available', () => {
      isUpdateAvailable = false
      console.info('[updater] No update available')
    }),
    handleRequest(AutoUpdaterChannel.CHECK_FOR_UPDATES, shareCheck),
    handleRequest(AutoUpdaterChannel.GET_DOWNLOADED_UPDATE, () => downloadedUpdate),
    handleRequest(AutoUpdaterChannel.GET_UPDATE_AVAILABLE, () => isUpdateAvailable),
    handleRequest(AutoUpdaterChannel.QUIT_AND_INSTALL, quitAndInstall),
  )
}

/** Resolves once an update is downloaded; with `undefined` when there is none or the check failed. */
async function checkForUpdates(): Promise<UpdateRelease | undefined> {
  if (process.platform === 'linux') throw new Error('Not supported on Linux')
  const config = globalConfig
  try {
    const feed = getUpdateFeed(config)
    console.info('[updater] Checking for updates', feed.url)
    autoUpdater.setFeedURL(feed)
    // Without `await` a rejection would bypass the `catch` below and reach the page.
    return await runCheck()
  } catch (error) {
    console.error('[updater]', error)
    console.error('[updater]', {
      updateChannel: config.updateChannel,
      f1rvAPIEndpoint: config.f1rvAPIEndpoint,
      appVersion: app.getVersion(),
      platform: getFeedPlatformKey(),
    })
    return undefined
  }
}

async function runCheck(): Promise<UpdateRelease | undefined> {
  const outcome = Promise.withResolvers<UpdateRelease | undefined>()
  const stopListening = joinRemovers(
    onDownloaded((release) => {
      const { releaseName, releaseDate, updateURL } = release
      console.info('[updater] Update downloaded:', { releaseName, releaseDate, updateURL })
      outcome.resolve(release)
    }),
    listen('update-not-available', () => {
      console.info('[updater] No update available')
      outcome.resolve(undefined)
    }),
    listen('error', (error: Error) => {
      logFailure(error)
      outcome.reject(error)
    }),
  )
  try {
    // The listeners are in place first, so an early event isn't missed. `update-available` settles
    // nothing: the check stays open until the download ends or an error comes.
    autoUpdater.checkForUpdates()
    // Awaiting here keeps the listeners until the outcome is known; a bare `return` of the promise
    // would run `finally` at once.
    return await outcome.promise
  } finally {
    stopListening()
  }
}

function logFailure(error: Error): void {
  console.error('[updater] Failed to update application', error)
}

function onDownloaded(listener: (release: UpdateRelease) => void): Remover {
  return listen(
    'update-downloaded',
    (_event, releaseNotes: string, releaseName: string, releaseDate: Date, updateURL: string) =>
      listener({ releaseNotes, releaseName, releaseDate, updateURL }),
  )
}

function listen(event: string, listener: Parameters<NodeJS.EventEmitter['on']>[1]): Remover {
  const updater: NodeJS.EventEmitter = autoUpdater
  updater.on(event, listener)
  // `off` finds a listener by identity, so the remover holds on to the very function that was
  // added.
  return () => void updater.off(event, listener)
}
