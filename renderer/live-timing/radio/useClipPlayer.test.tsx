/*
 * Checks that two players, each with its own state, stop one another through the channel they
 * share.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { renderPage } from '../../../test/support/pages.tsx'
import { useClipPlayer } from './useClipPlayer.ts'

function Clip({ path }: { path: string }) {
  const { playingPath, toggle } = useClipPlayer('2031/GP/Race/')
  return (
    <button type="button" aria-pressed={playingPath === path} onClick={() => toggle(path)}>
      {path}
    </button>
  )
}

test("a clip stops the one that another window's strip is playing", async () => {
  // The fetch never settles, so a clip stays pressed until something stops it; a failed or
  // finished clip would clear itself and prove nothing.
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  await renderPage(
    <>
      <Clip path="a.mp3" />
      <Clip path="b.mp3" />
    </>,
  )
  const findPlaying = () => screen.queryAllByRole('button', { pressed: true })
  fireEvent.click(screen.getByText('a.mp3'))
  expect(findPlaying()).toHaveLength(1)
  fireEvent.click(screen.getByText('b.mp3'))
  // The broadcast arrives asynchronously, so for a moment both buttons can be pressed.
  await waitFor(() => expect(findPlaying()).toEqual([screen.getByText('b.mp3')]))
})
