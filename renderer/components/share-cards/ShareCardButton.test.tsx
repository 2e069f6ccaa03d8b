import { act, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ScreenshotChannel } from '../../../shared/ipc/screenshot.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { ShareCardButton } from './ShareCardButton.tsx'

test('a card that takes seconds shows that it is being copied, and is copied once', async () => {
  // Becomes the resolver of the pending capture at the first click.
  let finish = () => {}
  let copies = 0
  const captureCard = () => {
    copies++
    return new Promise<void>((resolve) => {
      finish = resolve
    })
  }
  const row = { id: 1, text: 'RED FLAG', kind: 'message' } as const
  await renderPage(
    <ShareCardButton
      spec={{ type: 'race-control-message', props: { row } }}
      title="Copy as image"
      analytics="race-control-message"
    />,
    { answers: { [ScreenshotChannel.CAPTURE_CARD]: captureCard } },
  )
  const button = screen.getByRole('button', { name: 'Copy as image' })
  // Each click has its own awaited act, so the busy state is rendered before the second click
  // arrives.
  for (let clicks = 0; clicks < 2; clicks++) await act(async () => button.click())
  screen.getByRole('progressbar')
  expect(copies).toBe(1)

  await act(async () => finish())
  await screen.findByText('Image copied to clipboard')
  expect(screen.queryByRole('progressbar')).toBeNull()
})
