// Lint sees one import's text at a time. These rules need to know where the import leads.

import { globSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { projectRoot } from './paths.ts'

/** Both ends are paths from the project's root. */
export type Import = readonly [importer: string, imported: string]

const KIT = 'renderer/main_window/kit/'
const COMPONENTS = 'renderer/components/'
const RACING = /^shared\/(liveTiming\/|telemetry\/|f1tv\/|fiawec\/|indycar\/|series\.ts|teams\.ts)/
const RELATIVE_IMPORT = /(?:\bfrom|\bimport) ?\(?'(\.\.?\/[^']+)'/g

/** Returns one line of advice for each import that runs the wrong way, and one for a circle. */
export function findLayerFaults(imports: readonly Import[]): string[] {
  return [...imports.flatMap(checkPageLayers), ...findCircleInMain(imports)]
}

function checkPageLayers([importer, imported]: Import): string[] {
  const isOtherPageCode = imported.startsWith('renderer/') && !imported.startsWith(KIT)
  if (importer.startsWith(KIT) && (isOtherPageCode || RACING.test(imported))) {
    return [`${importer} imports ${imported}. The kit knows nothing of racing or of screens.`]
  }
  if (importer.startsWith(COMPONENTS) && isOtherPageCode && !imported.startsWith(COMPONENTS)) {
    return [`${importer} imports ${imported}. Move that down to components/ or the kit.`]
  }
  return []
}

function findCircleInMain(imports: readonly Import[]): string[] {
  const importsByFolder = Map.groupBy(
    imports.filter(([importer, imported]) => {
      const [from, to] = [folderInMain(importer), folderInMain(imported)]
      return from && to && from !== to
    }),
    ([importer]) => folderInMain(importer),
  )
  const cleared = new Set<string | undefined>()

  function follow(
    folder: string | undefined,
    way: readonly Import[],
  ): readonly Import[] | undefined {
    const start = way.findIndex(([importer]) => folderInMain(importer) === folder)
    if (start >= 0) return way.slice(start)
    if (cleared.has(folder)) return undefined
    for (const step of importsByFolder.get(folder) ?? []) {
      const circle = follow(folderInMain(step[1]), [...way, step])
      if (circle) return circle
    }
    cleared.add(folder)
    return undefined
  }

  for (const folder of importsByFolder.keys()) {
    const steps = follow(folder, [])?.map(([importer, imported]) => `${importer} > ${imported}`)
    if (steps) return [`Folders of main/ import each other in a circle: ${steps.join(', ')}`]
  }
  return []
}

/** A file at the top of main/ counts as a folder of its own. */
function folderInMain(path: string): string | undefined {
  return /^main\/([^/]+)/.exec(path)?.[1]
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
