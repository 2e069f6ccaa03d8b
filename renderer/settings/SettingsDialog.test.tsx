/*
 * Tests the whole settings dialog through its DOM, against a simulated main process. openDialog
 * holds the user's file in memory, answers the config channels from it and sends the merged config
 * back after each raw write, so a test can check both what is shown and what was stored. Most
 * tests open the dialog with a file, a section or a setting, act like a user, then compare the
 * file, the focus or the heading. The later ones cover links, colours and setups, where data
 * changes while the dialog is open.
 */
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { ColorCustomizationType } from '../../shared/config/colorCustomizations.ts'
import type { ConfigLayer, OtaConfigLayers } from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { AnalyticsConsent } from '../../shared/config/enumerations.ts'
import { ConfigChannel } from '../../shared/ipc/config.ts'
import { type Setup, SetupManagerChannel } from '../../shared/ipc/setupManager.ts'
import { UtilsChannel } from '../../shared/ipc/utils.ts'
import { pressKey, renderPage } from '../../test/support/pages.tsx'
import { savedSetup } from '../../test/support/savedSetup.ts'
import type { SettingsRequest } from '../main_window/kit/useSettingsDialog.ts'
import { SettingsDialog } from './SettingsDialog.tsx'

/**
 * The `id` is left out because openDialog numbers the requests itself. `file` is the user's own
 * layer, and the remote layers come from OtaConfigLayers.
 */
interface Opening extends Omit<SettingsRequest, 'id'>, Partial<OtaConfigLayers> {
  file?: ConfigLayer
  width?: number
}

// openDialog spies on prototypes and stubs globals, and one test fakes the clock, so all of it is
// put back before the next test.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

const heading = () => document.getElementById('settings-dialog-title')?.textContent
const clickLabel = (label: string) => act(async () => screen.getByLabelText(label).click())

/**
 * Waits for the button to appear, unlike clickLabel, which throws when the label isn't there yet.
 * Notices such as the one with Undo show up after an asynchronous write.
 */
async function click(text: string): Promise<void> {
  const button = await screen.findByText(text, { selector: 'button' })
  await act(async () => button.click())
}

/** The DOM here doesn't know by itself that a button got the focus from the keyboard. */
function focusByKey(button: HTMLElement): void {
  // Answers true for `:focus-visible` and false for any other selector, on this one button.
  vi.spyOn(button, 'matches').mockImplementation((selector) => selector === ':focus-visible')
  button.focus()
}

/** Opens the dialog before a main process that keeps the user's file. */
async function openDialog({
  file = {},
  width = 1200,
  default_config = {},
  override_config = {},
  ...place
}: Opening) {
  // The body shows no rows until it measures a width above 0, so each element reports this one.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(width)
  // The update banner finds no newer release.
  vi.stubGlobal('fetch', async () => new Response(null, { status: 204 }))
  // Collects the ids of the animated elements in order. Each call of openDialog installs its own
  // function, so a test sees just the flashes of its own dialog.
  const flashed: string[] = []
  HTMLElement.prototype.animate = function () {
    flashed.push(this.id)
    return {} as Animation
  }
  const user = { file }
  // Later layers win: built-in defaults, remote defaults, the user's file, then remote overrides.
  // That is why an overridden key can't be changed by the file.
  const merged = () => ({ ...defaultConfig, ...default_config, ...user.file, ...override_config })
  const onClose = vi.fn()
  const dialog = (id: number) => (
    <SettingsDialog open request={{ ...place, id }} onClose={onClose} />
  )
  const { main, rerender } = await renderPage(dialog(1), {
    config: merged(),
    answers: {
      [ConfigChannel.OTA_LAYERS_GET]: () => ({ default_config, override_config }),
      [ConfigChannel.RAW_GET]: () => user.file,
      // Replaces the whole layer and then announces the merged config, so the dialog re-renders
      // from what was stored.
      [ConfigChannel.RAW_SET]: (layer) => {
        user.file = layer
        main.changeConfig(merged())
      },
    },
  })
  // Asking again differs from the first request in its id alone.
  return { main, user, flashed, onClose, askAgain: () => rerender(dialog(2)) }
}

test("undoing a section's reset restores its keys in their order, and keeps other changes", async () => {
  const { user } = await openDialog({
    file: { units: 'british', devMode: true, use12HourTime: true, hideDisclaimer: true },
  })
  await click('Reset section')
  await screen.findByText('2 settings are back to their defaults')
  expect(user.file).toEqual({ devMode: true, hideDisclaimer: true })

  // Stands for changes made elsewhere between the reset and the undo: one key added, one reset key
  // set again, devMode switched and hideDisclaimer removed.
  user.file = { redactContent: true, units: 'imperial', devMode: false }
  await click('Undo')
  // Entries are compared because toEqual on objects ignores the order of keys. The two reset keys
  // get their old values back in their old places, devMode stays false, hideDisclaimer stays away,
  // and the new redactContent comes last.
  expect(Object.entries(user.file)).toEqual(
    Object.entries({ units: 'british', devMode: false, use12HourTime: true, redactContent: true }),
  )
})

test('restoring the defaults keeps three keys, and its undo writes the whole file and the focus back', async () => {
  const kept = {
    installId: 'a1',
    linuxSecretStore: 'kwallet',
    analyticsConsent: AnalyticsConsent.DENIED,
  }
  const file = { migrations: ['first'], ...kept, devMode: true }
  const { user } = await openDialog({ file, section: 'advanced' })
  const restore = screen.getByRole('button', { name: 'Restore default settings' })
  const search = screen.getByLabelText('Search settings')
  // The dialog focuses the search field once its opening transition ends. Without this wait, that
  // could take the focus away from the button later on.
  await waitFor(() => expect(document.activeElement).toBe(search))
  focusByKey(restore)
  await click('Restore default settings')
  expect(user.file).toEqual(kept)
  // The restore was triggered by keyboard, so the focus has moved on to the undo button. Undoing
  // brings it back to where it started.
  expect(document.activeElement?.textContent).toBe('Undo')
  await click('Undo')
  expect(user.file).toEqual(file)
  expect(document.activeElement).toBe(restore)
})

test("after undoing a row's reset by keyboard, the focus is at that row", async () => {
  await openDialog({ file: { units: 'british' } })
  const search = screen.getByLabelText('Search settings')
  await waitFor(() => expect(document.activeElement).toBe(search))
  const reset = screen.getByLabelText('Reset to default')
  focusByKey(reset)
  await act(async () => reset.click())
  await click('Undo')
  // The focus lands on the row element itself and not on its reset button.
  expect(document.activeElement?.id).toBe('settings-row-units')
})

test('a reset that fails offers no undo', async () => {
  const { main } = await openDialog({ file: { units: 'british' } })
  // Replaced after the dialog has opened, so that just the write behind the reset fails.
  main.answer({ [ConfigChannel.RAW_SET]: () => Promise.reject(new Error('Disk full')) })
  await clickLabel('Reset to default')
  expect(screen.queryByText('Undo')).toBeNull()
})

// The marks are the number of section marks, of row reset buttons and of section reset buttons. A
// remote default or an override is not the user's change and counts 0. The built-in value counts
// as a change when a remote default differs from it. A preserved key can be reset at its row, but
// brings no button for the section.
test.each<
  [name: string, opening: Opening, marks: [sections: number, rows: number, sectionReset: number]]
>([
  ['a remote default', { default_config: { units: 'british' } }, [0, 0, 0]],
  [
    'the built-in value over a remote default',
    { default_config: { units: 'british' }, file: { units: 'metric' } },
    [1, 1, 1],
  ],
  ['a locked key', { override_config: { units: 'british' } }, [0, 0, 0]],
  [
    'a key of a hidden subgroup',
    { section: 'livetiming', file: { circleOfDoomLookaheadSeconds: 2 } },
    [0, 0, 0],
  ],
  [
    'a preserved key',
    { section: 'privacy', file: { analyticsConsent: AnalyticsConsent.DENIED } },
    [1, 1, 0],
  ],
])('the marks for %s', async (_name, opening, marks) => {
  await openDialog(opening)
  const found = [
    screen.queryAllByLabelText("You've changed settings here"),
    screen.queryAllByLabelText('Reset to default'),
    screen.queryAllByText('Reset section'),
  ]
  expect(found.map(({ length }) => length)).toEqual(marks)
})

// An unknown section falls back to General without a notice, and an unknown setting does so with
// one. A section named in the request wins over the section that holds the setting. The last case
// opens the right section, though its row doesn't flash.
test.each<[request: Opening, shown: string, isMissing: boolean]>([
  [{ section: 'nowhere' }, 'General', false],
  [{ setting: 'dev-mode' }, 'General', true],
  [{ section: 'privacy', setting: 'volume-boost' }, 'Privacy', false],
  [{ setting: 'circle-of-doom-clockwise' }, 'Live Timing', false],
])('%j shows %s and flashes nothing', async (request, shown, isMissing) => {
  const { flashed } = await openDialog(request)
  const notice = screen.queryByText('That setting has moved or no longer exists')
  expect([heading(), notice !== null, flashed]).toEqual([shown, isMissing, []])
})

test('a second request for a setting ends the search and flashes the row again', async () => {
  const { flashed, askAgain } = await openDialog({ setting: 'volume-boost' })
  // The search replaces the Playback section, so the row is gone from the page until the second
  // request clears the query.
  fireEvent.change(screen.getByLabelText('Search settings'), { target: { value: 'mph' } })
  await screen.findByText('1 setting matches “mph”')
  askAgain()
  // One flash for the first request and one for the second.
  expect([heading(), flashed]).toEqual(['Playback', Array(2).fill('settings-row-volume-boost')])
})

// The key is pressed on the close button, so the dialog handles it and not the search field. With
// “abc” the query is cleared and nothing closes. Three blanks trim to nothing, so the dialog
// closes at the first press.
test('Escape outside the search field clears a query first, but not one of blanks', async () => {
  const { onClose } = await openDialog({})
  for (const [value, closings] of [
    ['abc', 0],
    ['   ', 1],
  ] as const) {
    fireEvent.change(screen.getByLabelText('Search settings'), { target: { value } })
    fireEvent.keyDown(screen.getByLabelText('Close settings'), { key: 'Escape' })
    expect([heading(), onClose.mock.calls.length]).toEqual(['General', closings])
  }
})

// The two widths lie on either side of the bound for the side navigation. Tabs appear only below
// it.
test.each([
  [759, 1],
  [760, 0],
])(
  'at %i px there are %i tab lists, and a key combination adds the debug section',
  async (width, lists) => {
    await openDialog({ width })
    expect(document.querySelectorAll('[role=tablist]')).toHaveLength(lists)
    expect(screen.queryByText('Debug settings')).toBeNull()
    // No text field may be the target here, as the combination is ignored in those.
    pressKey('KeyD', { altKey: true, ctrlKey: true, shiftKey: true })
    screen.getByText('Debug settings')
  },
)

test("in development a row's link holds its current value, unless links may not set it", async () => {
  const { main } = await openDialog({
    section: 'advanced',
    file: { environment: 'development', hardwareAcceleration: false },
  })
  main.answer({ [UtilsChannel.COPY_TO_CLIPBOARD]: () => {} })
  const queryButton = (id: string) =>
    within(document.getElementById(`settings-row-${id}`) as HTMLElement).queryByLabelText(
      'Copy link',
    )
  // The link carries the value from the file, false, under the config key and not under the id of
  // the row.
  queryButton('hardware-acceleration')?.click()
  const link = new URL(String(main.requests(UtilsChannel.COPY_TO_CLIPBOARD)[0]))
  expect([link.pathname, link.searchParams.get('config')]).toEqual([
    '/go/app/config/patch',
    '{"hardwareAcceleration":false}',
  ])
  expect(queryButton('api-allow-all-websites')).toBeNull()
})

test('the last valid colour is written once, a second later, into the list as it is then', async () => {
  const soft = { type: ColorCustomizationType.SOFT_TIRE, colorHex: '#123456' }
  const wet = { type: ColorCustomizationType.WET_TIRE, colorHex: '#654321' }
  const { main } = await openDialog({
    section: 'accessibility',
    file: { colorCustomizations: [soft] },
  })
  await click('#123456')
  // The clock is faked after the click, because findByText inside it waits with timers.
  vi.useFakeTimers()
  // The values are typed at 0, 400 and 800 ms, and the loop ends at 1200. The write is due one
  // second after the valid ABCDEF, at 1400. The incomplete ABCDE neither replaces that value nor
  // restarts the wait.
  for (const value of ['12f', 'ABCDEF', 'ABCDE']) {
    fireEvent.change(screen.getByLabelText('Hex color'), { target: { value } })
    await act(() => vi.advanceTimersByTimeAsync(400))
  }
  // Moves the edited colour from first to second place while the write is pending. The write has
  // to find it in the new list and keep the wet tyre's colour.
  main.changeConfig({ colorCustomizations: [wet, soft] })
  await act(() => vi.advanceTimersByTimeAsync(200))
  expect(main.requests(ConfigChannel.UPDATE)).toEqual([
    [{ colorCustomizations: [wet, { ...soft, colorHex: '#ABCDEF' }] }],
  ])
})

test('renaming and deleting a setup keep one that another window saved meanwhile', async () => {
  // The list as the main process holds it. The test assigns to it directly to act as another
  // window that saves.
  let stored: readonly Setup[] = ['Race', 'Sprint'].map(savedSetup)
  const names = () => stored.map(({ name }) => name)
  const editFirst = async () =>
    fireEvent.click((await screen.findAllByLabelText('Edit setup'))[0] as HTMLElement)
  const { main } = await openDialog({ section: 'playback' })
  main.answer({
    [SetupManagerChannel.SETUPS_GET]: () => stored,
    [SetupManagerChannel.SETUPS_WRITE]: (setups) => {
      stored = setups
    },
  })
  vi.stubGlobal('confirm', () => true)
  await click('Change setups')
  await editFirst()
  // The setup being edited moves from index 0 to 1, so a rename by position or from an old list
  // would hit or drop Practice.
  stored = [savedSetup('Practice'), ...stored]
  fireEvent.change(screen.getByLabelText('Label'), { target: { value: 'Sunday' } })
  fireEvent.blur(screen.getByLabelText('Label'))
  await waitFor(() => expect(names()).toEqual(['Practice', 'Sunday', 'Sprint']))

  // The same again before the deletion: Sunday goes, while Test and Practice stay.
  stored = [savedSetup('Test'), ...stored]
  await click('Delete setup...')
  await waitFor(() => expect(names()).toEqual(['Test', 'Practice', 'Sprint']))
})
