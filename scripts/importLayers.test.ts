import { expect, test } from 'vitest'
import { findLayerFaults, type Import } from './importLayers.ts'

const KIT = 'renderer/main_window/kit/Label.tsx'
const COMPONENT = 'renderer/components/timing/TyreIcon.tsx'

test.each<[importer: string, imported: string, advice?: string]>([
  [KIT, COMPONENT, 'nothing of racing'],
  [KIT, 'shared/liveTiming/state.ts', 'nothing of racing'],
  [KIT, 'renderer/main_window/frame/Navbar.tsx', 'or of screens'],
  [KIT, 'shared/records.ts'],
  [COMPONENT, 'renderer/content/links.ts', 'Move that down'],
  [COMPONENT, 'renderer/components/content/PlayFromStartSwitch.tsx'],
  [COMPONENT, KIT],
  ['renderer/content/links.ts', COMPONENT],
])('%s importing %s gets the advice: %s', (importer, imported, advice) => {
  expect(findLayerFaults([[importer, imported]])).toEqual(
    advice ? [expect.stringContaining(advice)] : [],
  )
})

test('a circle among the folders of main/ is named, though no file is in one', () => {
  const oneWay: Import[] = [
    ['main/startup/a.ts', 'main/windows/a.ts'],
    ['main/startup/a.ts', 'main/players/a.ts'],
    ['main/windows/a.ts', 'main/config/a.ts'],
    ['main/config/a.ts', 'main/config/b.ts'],
    ['main/players/a.ts', 'main/windows/b.ts'],
  ]
  expect(findLayerFaults(oneWay)).toEqual([])
  expect(findLayerFaults([...oneWay, ['main/config/c.ts', 'main/windows/c.ts']])).toEqual([
    expect.stringMatching(
      /circle: main\/windows\/a.ts > main\/config\/a.ts, main\/config\/c.ts > main\/windows\/c.ts$/,
    ),
  ])
})
