/*
 * Checks the settings schema as a whole and then the behaviour of single rows. The rows of two
 * platforms are merged into one map by id, from which `showRow` renders one row by itself. The
 * tests then work the row's editor through the DOM and compare the config updates that reach the
 * main process with the expected ones. The DOM helpers search the whole document, so they rely on
 * a single row being shown at a time.
 */
import { act, cleanup, fireEvent, screen, within } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { Config, ConfigLayer } from '../../../shared/config/config.ts'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { fitToSetting, isSettingKey } from '../../../shared/config/settingKinds.ts'
import { ApiChannel } from '../../../shared/ipc/api.ts'
import { ConfigChannel } from '../../../shared/ipc/config.ts'
import { SetupManagerChannel } from '../../../shared/ipc/setupManager.ts'
import { UtilsChannel } from '../../../shared/ipc/utils.ts'
import { type PageOptions, renderPage } from '../../../test/support/pages.tsx'
import { type SettingDefinition, settingsOfSection } from '../engine/nodes.ts'
import { nodePlainText } from '../engine/search.ts'
import { SettingRow } from '../SettingRow.tsx'
import { buildSettingsSchema } from './schema.ts'

const settingsOn = (platform: string) => buildSettingsSchema(platform).flatMap(settingsOfSection)
const idsOn = (platform: string) => settingsOn(platform).map(({ id }) => id)
/**
 * A row that both platforms have is kept once, and one that either of them lacks still gets in.
 * With 116 rows on Linux and one that Linux lacks, this comes to 117.
 */
const SETTINGS = new Map(
  [...settingsOn('darwin'), ...settingsOn('linux')].map((row) => [row.id, row]),
)
/** Their editors are a dialog or a drag, which other tests go through. */
const EDITED_ELSEWHERE = ['audio-language', 'color-customizations', 'live-timing-layouts']

/**
 * Renders one row with no page around it. The caller's answers are merged with the default one and
 * not put in its place, so a test that passes its own answers can still operate a row that opens
 * windows again.
 */
async function showRow(id: string, options?: PageOptions) {
  const { main } = await renderPage(
    <SettingRow setting={SETTINGS.get(id) as SettingDefinition} />,
    {
      ...options,
      answers: { [SetupManagerChannel.REOPEN_WINDOWS_OF_TYPE]: () => {}, ...options?.answers },
    },
  )
  return {
    main,
    // A function and not a list, since the requests grow while the test runs: each call returns
    // the changes sent up to then, oldest first.
    writes: () => main.requests(ConfigChannel.UPDATE).map(([change]) => change as ConfigLayer),
  }
}

/**
 * Looks the element up anew at each use, so that a test never holds on to an input that a render
 * has replaced.
 */
const field = () => document.querySelector('input') as HTMLInputElement

/**
 * With a value of 10 and a step of 5 this gives "15". A field without a step attribute would get
 * its own value back, and the test would see no change.
 */
const oneStepUp = ({ value, step }: HTMLInputElement) => String(Number(value) + Number(step))

/**
 * The change event fills in a draft, and leaving the field is what commits it. The asynchronous
 * `act` lets the write that follows settle before the test goes on.
 */
async function typeAndLeave(value: string): Promise<void> {
  fireEvent.change(field(), { target: { value } })
  await act(async () => fireEvent.blur(field()))
}

/**
 * Each key has an `act` of its own, so the field has rendered the effect of one key before the
 * next arrives.
 */
async function pressInField(...keys: string[]): Promise<void> {
  act(() => field().focus())
  for (const key of keys) await act(async () => fireEvent.keyDown(field(), { key }))
}

/** Changes the value of whichever editor the row has. */
async function operateEditor(): Promise<void> {
  // The order of the checks matters: a switch is clicked, a row without a combobox is typed into,
  // and a combobox is either a native select or a list that opens on demand.
  const list = screen.queryByRole('combobox')
  if (screen.queryByRole('switch')) await act(async () => fireEvent.click(field()))
  else if (!list)
    await typeAndLeave(field().type === 'number' ? oneStepUp(field()) : 'http://localhost:4021')
  else if (list instanceof HTMLSelectElement) {
    // The option has to differ from the present one, as the callers expect a real change.
    const other = [...list.options].find(({ value }) => value !== list.value)
    await act(async () => fireEvent.change(list, { target: { value: other?.value } }))
  } else {
    // This kind of list opens on mouse down, and its options may be rendered outside the row, so
    // the listbox is looked for on the whole screen.
    fireEvent.mouseDown(list)
    const options = within(await screen.findByRole('listbox')).getAllByRole('option')
    // The last option is taken, so for a row whose default stands last the test of all editors
    // would find no change.
    await act(async () => options.at(-1)?.click())
  }
}

test('ids are unique, every key exists and has one row, and two rows depend on the platform', () => {
  // The map has already merged equal ids, so this counts distinct ones. Update it together with
  // the 116 below when a row is added or removed.
  expect(SETTINGS.size).toBe(117)
  const keys = [...SETTINGS.values()].flatMap(({ configKeys }) => configKeys)
  expect(keys.filter((key) => !isSettingKey(key))).toEqual([])
  // Keeps a key's second and later occurrences. For a, b, a the last one has index 2 but is first
  // found at 0, so the failure names a.
  expect(keys.filter((key, index) => keys.indexOf(key) < index)).toEqual([])
  // Lists the merged ids that a platform lacks, in the order of the map.
  const missingOn = (platform: string) =>
    [...SETTINGS.keys()].filter((id) => !idsOn(platform).includes(id))
  expect(['linux', 'darwin', 'win32'].map(missingOn)).toEqual([
    ['square-player-corners'],
    ['secret-storage'],
    ['secret-storage'],
  ])
  // Counts the plain list, before any merging. Linux lacks one of the 117 ids, so a length above
  // 116 would mean that an id occurs twice.
  expect(idsOn('linux')).toHaveLength(116)
})

// It renders over a hundred rows in turn, which a busy machine can't do in the usual time.
test("every editor is named after its row, and writes the row's key with a value of its kind", async () => {
  // A row without keys has no write to check.
  const edited = [...SETTINGS.values()].filter(
    ({ id, configKeys }) => configKeys.length > 0 && !EDITED_ELSEWHERE.includes(id),
  )
  for (const { id, title, configKeys } of edited) {
    // A recent flag gives the feature flag row an option to pick, as the list would otherwise have
    // nothing to offer.
    const { writes } = await showRow(id, { config: { recentOtaConfigFeatureFlags: ['wet-race'] } })
    expect(screen.queryAllByLabelText(nodePlainText(title)), id).not.toEqual([])
    await operateEditor()
    for (const key of configKeys) {
      // The last write counts, as an editor may send more than one. The id goes along with each
      // expectation so that a failure tells which row of the loop it was.
      const written = writes().at(-1)?.[key]
      expect(written, id).toBeDefined()
      expect(written, id).not.toEqual(defaultConfig[key])
      // A value of the right kind and range comes back unchanged from the fitting, while one that
      // had to be corrected would differ.
      expect(fitToSetting(key, written), id).toEqual(written)
    }
    // Without this the next pass would find two rows in the document, and `field` would return the
    // input of the earlier one.
    cleanup()
  }
}, 120_000)

// In the third column `[]` means that nothing was written, and `[undefined]` that the key was
// removed. What happens out of range depends on the row: 301 for the backward buffer is dropped
// and the field returns to 60, while 20 for the lookahead is pulled down to 8 and stored.
test.each<[id: string, typed: string, written: unknown[], shown: string]>([
  ['base-latency', '4.9', [], '30.00'],
  ['base-latency', '5000', [5000], '5000.00'],
  ['latency-precision', '5.5', [], '0.075'],
  ['latency-precision', '0.02', [0.02], '0.020'],
  ['forward-buffer', '7.9', [7], '7'],
  ['backward-buffer', '301', [], '60'],
  ['onboard-telemetry-opacity', '1.1', [], '0.90'],
  ['track-map-car-size', '-5', [-5], '-5'],
  ['track-map-marshal-light-size', '', [], '10'],
  ['circle-of-doom-lookahead', '0.25', [0.5], '0.5'],
  ['circle-of-doom-lookahead', '20', [8], '8'],
  ['circle-of-doom-lookahead', '', [], '0'],
  ['telemetry-comparison-trace-refresh', '', [100], '100'],
  ['telemetry-comparison-trace-refresh', '150.5', [150.5], '150.5'],
  ['relay-buffered-time', '0', [2000], '2000'],
  ['relay-buffered-events', '3.9', [3], '3'],
  ['relay-base-url', '', [''], ''],
  ['driver-of-the-day-api-base-url', ' http://a/v1 ', ['http://a/v1'], 'http://a/v1'],
  ['driver-of-the-day-api-base-url', '  ', [undefined], ''],
])('%s: "%s" writes %j and shows "%s"', async (id, typed, written, shown) => {
  const { writes } = await showRow(id)
  await typeAndLeave(typed)
  // Each write is reduced to its values, so the table needn't repeat the config keys. An undefined
  // value stays in the list and can be told from no write at all.
  expect([writes().flatMap(Object.values), field().value]).toEqual([written, shown])
})

// Leaving the endpoint's field stores the value it shows even without an edit, so its row expects
// the default to be written.
test.each<[id: string, written: ConfigLayer[]]>([
  ['base-latency', []],
  ['relay-base-url', []],
  ['api-endpoint', [{ f1rvAPIEndpoint: defaultConfig.f1rvAPIEndpoint }]],
])('%s writes nothing new when it is left unchanged, or by Escape', async (id, written) => {
  const { writes } = await showRow(id)
  await act(async () => fireEvent.blur(field()))
  expect(writes()).toEqual(written)

  // If Escape kept the draft, the blur after it would store 45. The expected list is doubled
  // because the field is left twice, and the second time must act just like the first.
  fireEvent.change(field(), { target: { value: '45' } })
  await pressInField('Escape')
  await act(async () => fireEvent.blur(field()))
  expect(writes()).toEqual([...written, ...written])
})

test('an emptied endpoint is removed, and a change from elsewhere replaces unfinished text', async () => {
  // This answer accepts the update without applying it, so after the edit the field shows the
  // endpoint that is still in the config.
  const { main, writes } = await showRow('api-endpoint', {
    answers: { [ConfigChannel.UPDATE]: () => {} },
  })
  await typeAndLeave('')
  // The strict comparison matters: `toEqual` would treat an undefined key like a missing one and
  // also accept an empty change.
  expect(writes()).toStrictEqual([{ f1rvAPIEndpoint: undefined }])
  expect(field().value).toBe(defaultConfig.f1rvAPIEndpoint)

  fireEvent.change(field(), { target: { value: 'http://unfini' } })
  main.changeConfig({ f1rvAPIEndpoint: 'http://other' })
  expect(field().value).toBe('http://other')
})

test('a removed feature flag is still offered, and the last one takes the key with it', async () => {
  const { main } = await showRow('ota-feature-flags')
  // Reads both lists from the config at the time of the call: the flags in use, and those offered
  // again.
  const flags = ({ otaConfigFeatureFlags, recentOtaConfigFeatureFlags }: Config) => [
    otaConfigFeatureFlags,
    recentOtaConfigFeatureFlags,
  ]
  for (const value of ['a', 'b']) {
    act(() => field().focus())
    fireEvent.change(field(), { target: { value } })
    await pressInField('Enter')
  }
  // The field is empty after Enter, so Backspace takes away the last flag, b, from those in use
  // and leaves the recent list alone.
  await pressInField('Backspace')
  expect(flags(main.config)).toEqual([['a'], ['a', 'b']])
  // With the last flag gone the key is undefined and not an empty list.
  await pressInField('Backspace')
  expect(flags(main.config)).toEqual([undefined, ['a', 'b']])
})

test("the track map's transparency is stored before its windows are opened again", async () => {
  const seen: unknown[] = []
  const { main } = await showRow('track-map-transparency')
  // Replaces the default answer of `showRow` with one that notes the stored value at the moment of
  // the request. Were the windows opened again first, the second entry would still be the earlier
  // value.
  main.answer({
    [SetupManagerChannel.REOPEN_WINDOWS_OF_TYPE]: (type) =>
      void seen.push(type, main.config.telemetryTrackMapTransparent),
  })
  await operateEditor()
  expect(seen).toEqual(['f1.live-timing.track-map', false])
})

test.each([
  ['http://localhost:10102', 1],
  [undefined, 0],
])('a click on the API address %s copies and confirms %i time(s)', async (address, times) => {
  const { main } = await showRow('api-base-url', {
    answers: {
      // The case without an address stands for a server that isn't running: the request rejects,
      // and the click must neither copy nor confirm anything.
      [ApiChannel.GET_BASE_URL]: () => address ?? Promise.reject(new Error('No server')),
      [UtilsChannel.COPY_TO_CLIPBOARD]: () => {},
    },
  })
  await act(async () => fireEvent.click(field()))
  // One time gives a single request whose only argument is the address, and zero times gives an
  // empty list.
  expect(main.requests(UtilsChannel.COPY_TO_CLIPBOARD)).toEqual(Array(times).fill([address]))
  expect(screen.queryAllByText('Copied to clipboard')).toHaveLength(times)
})

test.each([
  [true, 'kwallet6', /^Right now: encrypted with KWallet 6\.$/],
  [false, 'kwallet5', /^Right now: KWallet 5 was selected but isn't running, so your/],
  [false, 'basic_text', /^Right now: no secret store was found, so your/],
])('secret storage that is available: %s, with %s', async (available, backend, line) => {
  await showRow('secret-storage', {
    answers: { [UtilsChannel.GET_SECRET_STORAGE]: () => ({ available, backend }) },
  })
  // `findByText` waits for the answer to be shown and throws when no text matches, so no further
  // expectation is needed.
  await screen.findByText(line)
})
