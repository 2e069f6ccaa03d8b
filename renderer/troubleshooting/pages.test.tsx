/*
 * Tests the troubleshooting pages as a user meets them, through keys, pastes, clicks and visible
 * text. The first test follows a code from its cells to the route, the second counts loading rows
 * while the configured list shrinks, and the third lets a screenshot fail.
 */
import { fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { UtilsChannel } from '../../shared/ipc/utils.ts'
import { currentRoute, pressKey, renderPage } from '../../test/support/pages.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { CheckRow } from './framework/CheckRow.tsx'
import { TroubleshootingStatus } from './framework/outcome.ts'
import { countResults, TroubleshootingCheck } from './framework/results.ts'
import { useCheckRun } from './framework/useCheckRun.ts'
import { DiscordTroubleshootingPage, TroubleshootingPage } from './screens.ts'

/**
 * Labels count from 1, while the input's own indexes count from 0.
 */
const cell = (number: number) => screen.getByLabelText(`Digit ${number} of OTP`)
/**
 * Empty cells become dots, so a gap inside the code would show up in the compared text.
 */
const shownCode = () =>
  screen
    .getAllByLabelText<HTMLInputElement>(/of OTP/)
    .map(({ value }) => value || '.')
    .join('')
const paste = (number: number, text: string) =>
  fireEvent.paste(cell(number), { clipboardData: { getData: () => text } })

test('a code has no gaps, and only nine characters start the diagnostics', async () => {
  await renderPage(<DiscordTroubleshootingPage />, { route: '/troubleshooting/discord' })
  // The paste leaves "AB". Typing into the sixth cell then appends, as the code ends before it, so
  // "C" lands in the third.
  paste(1, ' A- B')
  fireEvent.input(cell(6), { target: { value: 'C' } })
  expect(shownCode()).toBe('ABC......')

  // The fourth cell is empty, so Backspace only moves the focus and the code stays "ABC".
  fireEvent.keyDown(cell(4), { key: 'Backspace' })
  expect(document.activeElement).toBe(cell(3))
  fireEvent.keyDown(cell(1), { key: 'Delete' })
  expect(shownCode()).toBe('BC.......')

  fireEvent.click(screen.getByText('Start diagnostics'))
  await screen.findByText('Please enter a valid 9-character diagnostics code')

  // Pasting into the second cell keeps "B" and replaces the rest: "B123/567890" is cut to nine
  // characters, "B123/5678", whose slash must be encoded to stay within one path segment.
  paste(2, '12-3/5-678-90')
  fireEvent.click(screen.getByText('Start diagnostics'))
  expect(currentRoute()).toBe('/troubleshooting/discord/B123%2F5678')
})

/**
 * Its rows load for ever, so the count can only fall when a row is unmounted and reports for the
 * last time.
 */
function ListedChecks() {
  const { results, onStateChange } = useCheckRun()
  return (
    <>
      {`${countResults(results).loading} loading`}
      {useConfig().config.f1tvTroubleshootingContentItems.map(({ label }) => (
        <CheckRow
          key={label}
          checkKey={[TroubleshootingCheck.VIDEO_PLAYBACK, label]}
          title={label}
          isLoading
          outcome={{ status: TroubleshootingStatus.UNKNOWN }}
          onStateChange={onStateChange}
        />
      ))}
    </>
  )
}

test('a ticket waits for no video that has left the list', async () => {
  const items = ['Race', 'Onboard'].map((label) => ({ label, contentId: '1', comment: '' }))
  const { main } = await renderPage(<ListedChecks />, {
    config: { f1tvTroubleshootingContentItems: items },
  })
  screen.getByText('2 loading')
  main.changeConfig({ f1tvTroubleshootingContentItems: items.slice(1) })
  screen.getByText('1 loading')
})

test("a screenshot that failed isn't called copied", async () => {
  // Any fetch the page makes fails at once and never reaches the network.
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  onTestFinished(() => void vi.unstubAllGlobals())
  await renderPage(<TroubleshootingPage />, {
    answers: { [UtilsChannel.SCREENSHOT_ELEMENT_TO_CLIPBOARD]: () => false },
  })
  pressKey('KeyS')
  await screen.findByText("Couldn't take the screenshot")
  expect(document.querySelector('.rv-screenshot-active, .rv-screenshot-target')).toBeNull()
})
