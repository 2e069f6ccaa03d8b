/*
 * Drives the save and open dialogs through their toolbars, as a user would, with canned answers
 * for the main process. The tests check what is finally written or requested over the channels,
 * and several change those answers while a dialog is open to stand for another window saving
 * meanwhile. The helpers wait for buttons and closing dialogs because reads, writes and fades
 * finish later.
 */
import { fireEvent, screen, waitFor, within } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { type Layout, PlayerChannel } from '../../../shared/ipc/player.ts'
import { type Setup, SetupManagerChannel } from '../../../shared/ipc/setupManager.ts'
import { queuedEvents, renderPage } from '../../../test/support/pages.tsx'
import { LayoutsToolbar, SetupsToolbar } from './toolbars.tsx'

const CONTENT = { contentId: '77', streams: [] }
/**
 * The cast lets one small object pass for the window types of both setups and layouts; the tests
 * only check that it comes through unchanged.
 */
const WINDOW = { id: 5 } as never
const LONG_AGO = '2020-05-04T13:00:00.000Z'

function setup(name: string): Setup {
  const dates = { insertedAt: LONG_AGO, updatedAt: LONG_AGO }
  return { id: name, name, ...dates, displays: [], windows: [], version: 1 }
}

const layout = (id: number, title: string): Layout => ({ id, title, windows: [] })
const dialog = () => within(screen.getByRole('dialog'))
const closing = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

/**
 * Waits until the button is enabled, because a click on a disabled one does nothing. Toolbar and
 * dialog buttons can share a name: an open MUI dialog hides the page behind it from role queries,
 * so the dialog's button is then the one found.
 */
async function press(name: string): Promise<void> {
  const button = await screen.findByRole('button', { name })
  await waitFor(() => expect(button).toHaveProperty('disabled', false))
  fireEvent.click(button)
}

/**
 * fireEvent.change doesn't move the focus, so the field is focused first, as it would be by
 * typing. It is returned so that a key press can follow.
 */
function type(text: string): HTMLElement {
  const field = screen.getByRole('combobox')
  field.focus()
  fireEvent.change(field, { target: { value: text } })
  return field
}

async function renderSetups(setups: readonly Setup[], layouts: readonly Layout[] = []) {
  // The answers read this object at the time of each request, and a write replaces its list. A
  // test can therefore assign file.setups to change what the next read finds.
  const file = { setups }
  const { main } = await renderPage(<SetupsToolbar {...CONTENT} sessionInfo={undefined} />, {
    answers: {
      [SetupManagerChannel.GET_WINDOWS]: () => [WINDOW],
      [SetupManagerChannel.SETUP_GET]: () => ({ displays: [], windows: [WINDOW], version: 1 }),
      [SetupManagerChannel.SETUPS_GET]: () => file.setups,
      [SetupManagerChannel.SETUPS_WRITE]: (written) =>
        void Object.assign(file, { setups: written }),
      [PlayerChannel.GET_LAYOUTS]: () => ({ version: '1', layouts }),
    },
  })
  return { main, file }
}

test('an updated setup moves to the end, and what another window saved meanwhile stays', async () => {
  const { file } = await renderSetups([setup('Race'), setup('Sprint')])
  await press('Save setup')
  await screen.findByText('Your current setup contains 1 window.')
  fireEvent.click(screen.getByRole('tab', { name: 'Update existing setup' }))
  type('rac')
  fireEvent.click(await screen.findByRole('option', { name: 'Race' }))
  expect(screen.queryByRole('listbox')).toBeNull()
  // Added after the dialog has read its list, so only the second read in saveSetup can see it.
  // From Race, Sprint and Elsewhere, Race is taken out and appended, which gives Sprint,
  // Elsewhere, Race.
  file.setups = [...file.setups, setup('Elsewhere')]
  await press('Save setup')
  await closing()

  // The time of saving varies, so the test only asks that it isn't the old date. insertedAt must
  // still be the old one.
  const updatedAt = expect.not.stringContaining(LONG_AGO)
  expect(file.setups).toEqual([
    setup('Sprint'),
    setup('Elsewhere'),
    { ...setup('Race'), windows: [WINDOW], updatedAt },
  ])
})

test('a failed write leaves the dialog open with its input', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { main } = await renderSetups([])
  // Only the write is replaced, so the dialog can still read and count the windows, and its button
  // becomes enabled.
  main.answer({ [SetupManagerChannel.SETUPS_WRITE]: () => Promise.reject(new Error('Disk full')) })
  await press('Save setup')
  fireEvent.change(screen.getByLabelText('Setup name'), { target: { value: 'Race' } })
  await press('Save setup')

  // Waiting for the log ensures that the save has failed before the field is checked.
  await waitFor(() =>
    expect(logged).toHaveBeenCalledWith(expect.anything(), new Error('Disk full')),
  )
  expect(dialog().getByLabelText('Setup name')).toHaveProperty('value', 'Race')
  logged.mockRestore()
})

test('someone who has only layouts is led to them', async () => {
  const { main } = await renderSetups([], [{ id: 3, title: 'Old', windows: [WINDOW] }])
  await press('Open setup')
  await screen.findByText(/setups are the new way/)
  await press('Open legacy layout')
  await waitFor(() => expect(screen.queryByText('Open legacy layout')).toBeNull())
  type('o')
  fireEvent.click(await screen.findByRole('option', { name: 'Old' }))
  const openButton = screen.getByRole('button', { name: 'Open layout' })
  // The first click restores and closes; the second meets the fading dialog, where the check of
  // open in the form's handler stops it. Hence one request and one layouts.open event below.
  for (let clicks = 0; clicks < 2; clicks++) fireEvent.click(openButton)

  expect(main.requests(PlayerChannel.RESTORE_LAYOUT)).toEqual([[[WINDOW], '77', []]])
  expect(queuedEvents('feature_interaction')).toEqual([
    { feature: 'setups.open_legacy_layout_click' },
    { feature: 'layouts.open', f1tv_content_id: '77', value: 1 },
  ])
})

test('a layout can be saved once a player opens, under an id that is still free', async () => {
  let layouts: readonly Layout[] = [layout(6, 'Old')]
  const { main } = await renderPage(<LayoutsToolbar {...CONTENT} />, {
    answers: {
      [PlayerChannel.GET_WINDOWS]: () => [],
      [PlayerChannel.GET_LAYOUTS]: () => ({ version: '2', layouts }),
      [PlayerChannel.WRITE_LAYOUTS]: () => true,
    },
  })
  // With no window open the toolbar doesn't offer saving. The changed answer alone has no effect
  // until the event makes the count be read again.
  expect(screen.getByRole('button', { name: 'Save layout' })).toHaveProperty('disabled', true)
  main.answer({ [PlayerChannel.GET_WINDOWS]: () => [WINDOW, WINDOW] })
  main.emit(SetupManagerChannel.WINDOWS_CHANGED)
  await press('Save layout')
  await screen.findByText(/contains 2 windows\./)

  type('Old')
  fireEvent.click(await screen.findByRole('option', { name: 'Old' }))
  dialog().getByText('Replacing existing layout')
  // Enter turns the typed text into an entry, which takes the place of "Old" as the only choice;
  // the chip changes with it.
  fireEvent.keyDown(type('New'), { key: 'Enter' })
  dialog().getByText('New layout')
  // Takes id 7 after the picker has read a list holding only 6, so the new layout must get 8 from
  // the fresh read.
  layouts = [...layouts, layout(7, 'Elsewhere')]
  await press('Save layout')
  await closing()

  // The list was answered with version '2', but saveLayout writes '1' whatever it read.
  expect(main.requests(PlayerChannel.WRITE_LAYOUTS)).toEqual([
    [{ version: '1', layouts: [...layouts, { id: 8, title: 'New', windows: [WINDOW, WINDOW] }] }],
  ])
})
