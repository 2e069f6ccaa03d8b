// Lint sees one import's text at a time. These rules need to know where the import leads.

import { globSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { projectRoot } from './paths.ts'

/** Both ends are paths from the project's root. */
export type Import = readonly [importer: string, imported: string]

/** From the ground up. The families of screens, such as live-timing/ and players/, are one layer. */
const PAGE_LAYERS = [
  /^renderer\/main_window\/kit\//,
  /^renderer\/components\//,
  /^renderer\/main_window\/frame\//,
  /^renderer\/(?!main_window\/)/,
  /^renderer\//,
]
const RACING = /^shared\/(liveTiming\/|telemetry\/|f1tv\/|fiawec\/|indycar\/|series\.ts|teams\.ts)/
/** Lower code may still load a screen on demand, so `import()` doesn't count. */
const RELATIVE_IMPORT = /\b(?:from|import) '(\.\.?\/[^']+)'/g

/** Returns one line of advice for each import that runs the wrong way, and one for a circle. */
export function findLayerFaults(imports: readonly Import[]): string[] {
  return [...imports.flatMap(checkPageLayers), ...findFolderCircle(imports)]
}

function checkPageLayers([importer, imported]: Import): string[] {
  const [from, to] = [findPageLayer(importer), findPageLayer(imported)]
  if (from === 0 && (to > from || RACING.test(imported))) {
    return [`${importer} imports ${imported}. The kit knows nothing of racing or of screens.`]
  }
  return to > from
    ? [`${importer} imports ${imported}. Move that down to components/ or the kit.`]
    : []
}

/** -1 for code outside the pages. */
function findPageLayer(path: string): number {
  return PAGE_LAYERS.findIndex((layer) => layer.test(path))
}

/** Folders can form a circle though none of their files is in one. */
function findFolderCircle(imports: readonly Import[]): string[] {
  const importsByFolder = Map.groupBy(
    imports.filter(([importer, imported]) => {
      const [from, to] = [findFolder(importer), findFolder(imported)]
      return from && to && from !== to
    }),
    ([importer]) => findFolder(importer),
  )
  const cleared = new Set<string | undefined>()

  function follow(
    folder: string | undefined,
    way: readonly Import[],
  ): readonly Import[] | undefined {
    const start = way.findIndex(([importer]) => findFolder(importer) === folder)
    if (start >= 0) return way.slice(start)
    if (cleared.has(folder)) return undefined
    for (const step of importsByFolder.get(folder) ?? []) {
      const circle = follow(findFolder(step[1]), [...way, step])
      if (circle) return circle
    }
    cleared.add(folder)
    return undefined
  }

  for (const folder of importsByFolder.keys()) {
    const steps = follow(folder, [])?.map(([importer, imported]) => `${importer} > ${imported}`)
    if (steps) return [`These folders import each other in a circle: ${steps.join(', ')}`]
  }
  return []
}

/** A folder of main/, or a family of screens. A file at the top of main/ counts as a folder of its own. */
function findFolder(path: string): string | undefined {
  return /^(?:main|renderer(?!\/(?:main_window|components)\/))\/[^/]+/.exec(path)?.[0]
}

function readImports(): Import[] {
  return globSync('{main,renderer}/**/*.{ts,tsx}', { cwd: projectRoot })
    .map((path) => path.replaceAll('\\', '/'))
    .filter((path) => !/\.test\.tsx?$/.test(path))
    .flatMap((path) =>
      [...readFileSync(`${projectRoot}/${path}`, 'utf8').matchAll(RELATIVE_IMPORT)].map(
        ([, target = '']): Import => [path, posix.join(posix.dirname(path), target)],
      ),
    )
}

if (import.meta.main) {
  const faults = findLayerFaults(readImports())
  for (const fault of faults) console.error(fault)
  process.exit(faults.length > 0 ? 1 : 0)
}
