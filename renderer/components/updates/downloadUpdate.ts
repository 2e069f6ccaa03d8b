let runningDownload: Promise<boolean> | undefined

/**
 * Has the main process download the release unless it has it already, and tells whether it is
 * ready to install. The start gate's download goes on after a skip, and the banner joins it.
 */
export function downloadUpdate(name: string): Promise<boolean> {
  runningDownload ??= requestDownload(name).finally(() => {
    runningDownload = undefined
  })
  return runningDownload
}

/** Restarts into the downloaded update, after waiting for a download that still runs. */
export async function restartIntoUpdate(): Promise<void> {
  await runningDownload
  const { getDownloadedUpdate, quitAndInstall } = window.f1rv.autoUpdater
  if (!(await getDownloadedUpdate())) throw new Error('no update available')
  await quitAndInstall()
}

async function requestDownload(name: string): Promise<boolean> {
  const { getDownloadedUpdate, checkForUpdates } = window.f1rv.autoUpdater
  const downloaded = await getDownloadedUpdate()
  if (downloaded?.releaseName === name) return true
  // On Linux the main process would refuse, and log that at each check.
  return window.f1rv.platform !== 'linux' && Boolean(await checkForUpdates())
}
