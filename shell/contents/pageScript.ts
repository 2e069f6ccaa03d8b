/*
 * Builds one script text in which the shell's page code fills a private `exports`, whose `start`
 * then gets the settings and the preload script wrapped in a function.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { appPath } from '../app/manifest.ts'
import type { PageSettings } from '../page/page.ts'

const sources = new Map<string, string>()

/** The text to run before each document: the shell's own script around the window's preload script. */
export function pageScript(preloadPath?: string, resizesByEdges = false): string {
  const { platform, arch } = process
  const settings: PageSettings = { process: { platform, arch }, resizesByEdges }
  return `((exports) => {
    (() => { ${read(join(appPath, 'shell-page/page.cjs'))}\n})()
    exports.start(${JSON.stringify(settings)}, (require, process, exports) => {
      ${preloadPath ? read(preloadPath) : ''}
    })
  })({})`
}

/**
 * Each file is read once and kept, so later changes on disk don't show until a restart.
 */
function read(path: string): string {
  const source =
    sources.get(path) ?? readFileSync(path, 'utf8').replace(/^\/\/# sourceMappingURL=.*/m, '')
  sources.set(path, source)
  return source
}
