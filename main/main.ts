// The main process from its first line to the main window. What is started here runs until the
// process ends, so nobody keeps the removers.

// First, since other modules look for their files as they load.
import './startup/dataFolderSwitch.ts'
import './system/hideDeepLinks.ts'
import { app, dialog } from 'electron'
import { defaultUserAgent } from '../shared/config/userAgent.ts'
import { errorMessage } from '../shared/errors.ts'
import { AppInfoChannel } from '../shared/ipc/appInfo.ts'
import { ensureInstallId } from './config/installId.ts'
import { fetchRemoteConfigAtStart, setRemoteConfigSource } from './config/remoteSource.ts'
import { globalConfig, logPassedOverSettings, removeDefaultConfig } from './config/store.ts'
import { registerDeepLink } from './deepLinks/registration.ts'
import { handleDeepLink } from './deepLinks/router.ts'
import { removeLeftoverFiles } from './files.ts'
import { handleRequest } from './ipc/requests.ts'
import { initLogging } from './logging/initLogging.ts'
import { logConfigOverrides } from './logging/log.ts'
import { registerWebContentsLogging } from './logging/pageLogging.ts'
import { mainWindow } from './mainWindowHolder.ts'
import { runMigrations } from './migrations/runMigrations.ts'
import { allowMainWindow, createMainWindow } from './navigation/mainWindow.ts'
import { fetchAuthoritativeConfig } from './remoteConfig/fetchConfig.ts'
import { startAuthoritiveConfigTimer } from './remoteConfig/refreshTimer.ts'
import { setAppMenu } from './startup/appMenu.ts'
import { requireWritableDataFolder } from './startup/dataFolder.ts'
import { OZONE_SWITCH, shouldRelaunchUnderX11 } from './startup/displayServer.ts'
import { installLifeCycleHandlers } from './startup/lifeCycle.ts'
import { registerPageLinks } from './startup/pageLinks.ts'
import { restrictPermissions } from './startup/permissions.ts'
import { registerServices } from './startup/registrations.ts'
import { acquireSingleInstanceLock } from './startup/singleInstance.ts'
import { applyCommandLineSwitches, registerSchemePrivileges } from './startup/webEngine.ts'
import { handleInstallerEvent } from './startup/windowsInstaller.ts'
import { exitAfterFailedReadiness, waitForDrmComponents } from './system/drmComponents.ts'
import { relaunchApp } from './system/relaunch.ts'
import { logSecretStorageStatus } from './system/secretStorage.ts'
import { startTlsBlocklist } from './tls/blocklistState.ts'
import { registerCertificateBlocklist } from './tls/certificateBlocklist.ts'

// Not awaited: the shell becomes ready only once this module has run to its end.
start().catch(reportFailedStart)

/**
 * Everything up to the first `await` runs in one go while the module is still loading, and so
 * before Electron can report readiness. A rejection from any awaited step ends up in
 * `reportFailedStart`.
 */
async function start(): Promise<void> {
  handleRequest(AppInfoChannel.GET_VERSION, () => app.getVersion())
  initLogging()
  setRemoteConfigSource(fetchAuthoritativeConfig)
  startTlsBlocklist()

  if (shouldRelaunchUnderX11()) {
    console.info(`Restarting under XWayland (--${OZONE_SWITCH}=x11)`)
    // `slice(1)` drops the path of the executable and keeps the user's own arguments, with the
    // switch added after them.
    return relaunchApp([...process.argv.slice(1), `--${OZONE_SWITCH}=x11`])
  }
  // Both early returns come before the lock is requested and before migrations begin, so a run
  // that only relaunches or serves the installer starts neither.
  if (handleInstallerEvent()) return app.quit()

  // Electron accepts privileged schemes only before it is ready, and many Chromium switches have
  // no effect later. Moving these two calls below an `await` could make them too late.
  applyCommandLineSwitches(globalConfig)
  registerSchemePrivileges()
  app.userAgentFallback = defaultUserAgent
  app.setName('Ravelton')
  registerDeepLink()
  installLifeCycleHandlers()

  await requireWritableDataFolder()
  // Only the instance that gets the lock goes on to clean up and migrate, so two instances never
  // do this work side by side.
  if (!(await acquireSingleInstanceLock())) return app.quit()
  void removeLeftoverFiles(app.getPath('userData'))
  // Startup doesn't wait for the migrations. Since `catch` stands before `then`, `ensureInstallId`
  // runs once they have ended, even if they failed.
  void runMigrations()
    .catch((error) => console.error('[migrations] stopped until the next start:', error))
    .then(ensureInstallId)

  // As the second argument of `then`, `exitAfterFailedReadiness` handles only a failed
  // `whenReady`. An error thrown in `startServices` passes it by and reaches `reportFailedStart`.
  await app.whenReady().then(startServices, exitAfterFailedReadiness)
}

/**
 * Runs once Electron is ready. The order matters: the remote configuration is awaited before the
 * services are registered, and the window is created last.
 */
async function startServices(): Promise<void> {
  registerCertificateBlocklist()
  registerWebContentsLogging()
  registerPageLinks()
  restrictPermissions()
  try {
    await waitForDrmComponents()
  } catch (failure) {
    // Failed components take the same exit as a failed `whenReady`, and nothing below runs. The
    // `try` covers this one step, so later errors are reported as a failed start instead.
    return exitAfterFailedReadiness(failure)
  }
  await fetchRemoteConfigAtStart(globalConfig.eol === true)

  logConfigOverrides(removeDefaultConfig(globalConfig))
  logPassedOverSettings()
  logSecretStorageStatus(globalConfig.linuxSecretStore)
  setAppMenu()
  startAuthoritiveConfigTimer()

  registerServices()
  allowMainWindow()
  await createMainWindow()
  // `mainWindow` is a live import binding, so it shows the value at this moment, after the wait
  // for the window. Without a window, a link on the command line is dropped.
  if (mainWindow) handleDeepLink(process.argv)
}

/**
 * Can run before or after the window exists. If one is open, the error is only shown and the
 * process carries on.
 */
function reportFailedStart(error: unknown): void {
  console.error('[startup] Ravelton could not start:', error)
  dialog.showErrorBox('Ravelton could not start', errorMessage(error))
  // Without a window nothing could end this process, and it would keep the lock.
  if (!mainWindow) app.exit(1)
}
