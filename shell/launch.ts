// The script that Node runs in place of Electron's binary: `node <build>/shell/launch.js ...args`.
import { enableCompileCache, registerHooks } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { appPath, manifest } from './app/manifest.ts'
import { keepBrowserFilesIn } from './app/paths.ts'
import { startChromiumAhead } from './browser/chromium.ts'
import { requireChromium } from './browser/installation.ts'

const electronUrl = pathToFileURL(join(appPath, 'shell/electron.js')).href

// `registerHooks` serves both `import` and `require`, but only for modules resolved after it runs,
// so it has to come before the application is imported. Any specifier other than 'electron' goes
// on to the next resolver.
registerHooks({
  resolve: (specifier, context, next) =>
    specifier === 'electron'
      ? { url: electronUrl, format: 'module', shortCircuit: true }
      : next(specifier, context),
})
enableCompileCache(join(appPath, 'cache'))

const { executable, version, home } = requireChromium(join(appPath, 'cache'))
if (home) keepBrowserFilesIn(home)
startChromiumAhead(executable)
// Set before `lifeCycle.ts` and the application's main module are imported, so that code reading
// these fields while it loads already finds them.
Object.assign(process, { type: 'browser', defaultApp: true, resourcesPath: appPath })
Object.assign(process.versions, {
  electron: '0.0.0-shell',
  chrome: version,
})

// Loaded only now, so that Chromium starts meanwhile.
const { exit, runApplication } = await import('./app/lifeCycle.ts')
// The await lasts until the main module has been evaluated, its own top-level awaits included, so
// `runApplication` doesn't start before that.
try {
  await import(pathToFileURL(join(appPath, manifest.main)).href)
} catch (error) {
  console.error('[shell] the application failed to load:', error)
  exit(1)
}
runApplication(executable).catch((error) => {
  console.error("[shell] the browser's files could not be prepared:", error)
  exit(1)
})
