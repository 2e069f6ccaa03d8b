/*
 * Hands hand-written pairs of importer and imported paths to findLayerFaults and compares the
 * advice that comes back. The rules look at the paths alone, so none of these files has to exist.
 * The table tries single imports against the page layers; the two tests after it try sets of
 * imports for circles of folders.
 */
import { expect, test } from 'vitest'
import { findLayerFaults, type Import } from './importLayers.ts'

/**
 * From here down to ROUTES, one path for each page layer from the ground up, so findPageLayer
 * gives 0 to 4.
 */
const KIT = 'renderer/main_window/kit/Label.tsx'
const COMPONENT = 'renderer/components/timing/TyreIcon.tsx'
const FRAME = 'renderer/main_window/frame/Navbar.tsx'
const FAMILY = 'renderer/content/streams/feeds.ts'
const ROUTES = 'renderer/main_window/routing/routes.ts'

test.each<[importer: string, imported: string, advice?: string]>([
  [KIT, COMPONENT, 'nothing of racing'],
  [KIT, 'shared/liveTiming/state.ts', 'nothing of racing'],
  [KIT, FRAME, 'or of screens'],
  [KIT, 'shared/records.ts'],
  [COMPONENT, FAMILY, 'Move that down'],
  [COMPONENT, 'renderer/components/content/PlayFromStartSwitch.tsx'],
  [COMPONENT, KIT],
  [FRAME, FAMILY, 'Move that down'],
  [FRAME, COMPONENT],
  [FAMILY, ROUTES, 'Move that down'],
  [FAMILY, FRAME],
  [FAMILY, 'renderer/players/shortcuts/steps.ts'],
  [ROUTES, FAMILY],
])('%s importing %s gets the advice: %s', (importer, imported, advice) => {
  expect(findLayerFaults([[importer, imported]])).toEqual(
    advice ? [expect.stringContaining(advice)] : [],
  )
})

test('a circle of folders is named, though no file is in one', () => {
  // Windows is reached twice, from startup and through players, which is no circle. The import
  // inside config is left out, as it stays in one folder.
  const oneWay: Import[] = [
    ['main/startup/a.ts', 'main/windows/a.ts'],
    ['main/startup/a.ts', 'main/players/a.ts'],
    ['main/windows/a.ts', 'main/config/a.ts'],
    ['main/config/a.ts', 'main/config/b.ts'],
    ['main/players/a.ts', 'main/windows/b.ts'],
  ]
  expect(findLayerFaults(oneWay)).toEqual([])
  // The walk begins at startup, yet the line begins at windows: the steps that only lead to the
  // circle are cut off.
  expect(findLayerFaults([...oneWay, ['main/config/c.ts', 'main/windows/c.ts']])).toEqual([
    expect.stringMatching(
      /circle: main\/windows\/a.ts > main\/config\/a.ts, main\/config\/c.ts > main\/windows\/c.ts$/,
    ),
  ])
})

test('two families of screens import each other one way only', () => {
  const staffUsesPlayers: Import = ['renderer/staff/a.ts', 'renderer/players/a.ts']
  const playersUseStaff: Import = ['renderer/players/b.ts', 'renderer/staff/b.ts']
  expect(findLayerFaults([staffUsesPlayers])).toEqual([])
  expect(findLayerFaults([staffUsesPlayers, playersUseStaff])).toEqual([
    expect.stringContaining('circle'),
  ])
})
