/*
 * Checks which window a message box is attached to, and that an error isn't repeated while its box
 * is open.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BrowserWindow, dialog, openPage, shownErrors } from '../../test/support/fakeElectron.ts'
import { setMainWindow } from '../mainWindowHolder.ts'
import { showError, showMessageBox } from './messageBox.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

// Without "void" the hook would return the mock, and Vitest calls a returned function as clean-up.
beforeEach(() => void dialog.showMessageBox.mockClear())

test('a message box belongs to the window in use, else to one that can be seen', async () => {
  const options = { message: 'Sure?' }
  await showMessageBox(options)

  const [main, player] = [openPage(), openPage('/player/1')]
  setMainWindow(main)
  await showMessageBox(options)
  // A minimized main window is passed over, so the next box goes to the player.
  main.minimize()
  await showMessageBox(options)
  main.restore()
  vi.spyOn(BrowserWindow, 'getFocusedWindow').mockReturnValue(player)
  await showMessageBox(options)

  // The first argument is the parent window, or the options themselves when there was none, as in
  // the first call.
  const parents = dialog.showMessageBox.mock.calls.map(([first]) => first)
  expect(parents).toEqual([options, main, player, player])
})

test('an error is shown once until its message is closed', async () => {
  // Keeps the first box open, so that the second call falls within that time.
  const closed = Promise.withResolvers<{ response: number }>()
  dialog.showMessageBox.mockReturnValueOnce(closed.promise)
  const refuse = () => showError('Too many open players', 'The limit is 3')
  refuse()
  refuse()
  expect(shownErrors()).toEqual([['Too many open players', 'The limit is 3']])

  closed.resolve({ response: 0 })
  // The error is forgotten a few microtasks after its box closes, so the call is retried until a
  // second box shows.
  await vi.waitFor(() => {
    refuse()
    expect(shownErrors()).toHaveLength(2)
  })
})
