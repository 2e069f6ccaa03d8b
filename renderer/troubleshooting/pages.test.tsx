import { fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { UtilsChannel } from '../../shared/ipc/utils.ts'
import { currentRoute, pressKey, renderPage } from '../../test/support/pages.tsx'
import { DiscordTroubleshootingPage, TroubleshootingPage } from './screens.ts'

const cell = (number: number) => screen.getByLabelText(`Digit ${number} of OTP`)
const shownCode = () =>
  screen
    .getAllByLabelText<HTMLInputElement>(/of OTP/)
    .map(({ value }) => value || '.')
    .join('')
const paste = (number: number, text: string) =>
  fireEvent.paste(cell(number), { clipboardData: { getData: () => text } })

test('a code has no gaps, and only nine characters start the diagnostics', async () => {
  await renderPage(<DiscordTroubleshootingPage />, { route: '/troubleshooting/discord' })
  paste(1, ' A- B')
  fireEvent.input(cell(6), { target: { value: 'C' } })
  expect(shownCode()).toBe('ABC......')

  fireEvent.keyDown(cell(4), { key: 'Backspace' })
  expect(document.activeElement).toBe(cell(3))
  fireEvent.keyDown(cell(1), { key: 'Delete' })
  expect(shownCode()).toBe('BC.......')

  fireEvent.click(screen.getByText('Start diagnostics'))
  await screen.findByText('Please enter a valid 9-character diagnostics code')

  paste(2, '12-3/5-678-90')
  fireEvent.click(screen.getByText('Start diagnostics'))
  expect(currentRoute()).toBe('/troubleshooting/discord/B123%2F5678')
})

test("a screenshot that failed isn't called copied", async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  onTestFinished(() => void vi.unstubAllGlobals())
  await renderPage(<TroubleshootingPage />, {
    answers: { [UtilsChannel.SCREENSHOT_ELEMENT_TO_CLIPBOARD]: () => false },
  })
  pressKey('KeyS')
  await screen.findByText("Couldn't take the screenshot")
  expect(document.querySelector('.rv-screenshot-active, .rv-screenshot-target')).toBeNull()
})
