/*
 * Tests the offsets page from the route down to the body of the save, with a stubbed `fetch` as
 * the service and fixed answers for the secret and the players. `open` waits until the session and
 * the players are on the page, and returns the list that later saves are added to.
 */
import { fireEvent, screen, waitFor, within } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'
import { ConfigChannel } from '../../../shared/ipc/config.ts'
import { PlayerChannel, type PlayerStateEntry } from '../../../shared/ipc/player.ts'
import { pressKey, renderPage } from '../../../test/support/pages.tsx'
import { AdminSessionsPage } from './AdminSessionsPage.tsx'

const MAIN = { title: 'INTERNATIONAL', channelId: 1025, type: 'additional' }
const STUDIO = { title: 'F1 LIVE', channelId: 1033, type: 'additional' }
const ON_BOARD = { title: 'ASH', channelId: 1008, type: 'obc' }
const ROWS = [
  { streamData: ON_BOARD, diff: 9, diffV2: 4 },
  { streamData: STUDIO, diff: 5 },
  { streamData: MAIN, diff: 2 },
]
/**
 * The on-board player is at 103 and the main feed at 100, so the measured offset is 100 - 103 =
 * -3. No player shows F1 LIVE, which therefore has no actual offset.
 */
const PLAYERS = [
  { streamData: MAIN, playbackData: { currentTime: 100 } },
  { streamData: ON_BOARD, playbackData: { currentTime: 103 } },
] as PlayerStateEntry[]

/** Returns the bodies of the saves so far. */
async function open(saveStatus = 200): Promise<unknown[]> {
  const saves: unknown[] = []
  vi.stubGlobal('fetch', async (_url: string, { method, body }: RequestInit) => {
    // Any request that isn't a save gets the same rows, including the reload that follows a
    // successful save.
    if (method !== 'PUT') return Response.json({ sync_offsets: { sync_offsets: ROWS } })
    saves.push(JSON.parse(String(body)))
    return new Response(null, { status: saveStatus })
  })
  await renderOffsets()
  // This text needs both the session and the players, and the latter are requested once the
  // session is there.
  await screen.findByText('-3.00')
  return saves
}

function renderOffsets() {
  // Registered here so that the tests which stub `fetch` themselves are covered too.
  onTestFinished(() => void vi.unstubAllGlobals())
  return renderPage(
    <Routes>
      <Route path="/:meetingKey/:sessionKey" element={<AdminSessionsPage />} />
    </Routes>,
    {
      route: '/12/34',
      answers: {
        [ConfigChannel.API_SECRET_GET]: () => 'staff',
        [PlayerChannel.GET_PLAYERS]: () => PLAYERS,
      },
    },
  )
}

const fieldOf = (title: string) => screen.getByLabelText<HTMLInputElement>(`New offset of ${title}`)

test('measured and typed offsets are saved relative to the main feed', async () => {
  const saves = await open()
  // Skips the header and the two live timing rows.
  const rows = screen.getAllByRole('row').slice(3)
  expect(rows.map((row) => within(row).getAllByRole('cell')[0]?.textContent)).toEqual([
    'INTERNATIONAL',
    'F1 LIVE',
    'ASH',
  ])

  fireEvent.click(screen.getByText('Set all onboards from current offset'))
  // Text without a number is dropped on leaving the field, so the main feed keeps its 2.
  fireEvent.change(fieldOf('INTERNATIONAL'), { target: { value: '' } })
  fireEvent.blur(fieldOf('INTERNATIONAL'))
  // This field is still being edited when the save comes.
  fieldOf('F1 LIVE').focus()
  fireEvent.change(fieldOf('F1 LIVE'), { target: { value: '6,4 s' } })
  // The comma is read as a point and the unit is ignored, which gives 6.4; the step with Shift
  // adds 0.1.
  fireEvent.keyDown(fieldOf('F1 LIVE'), { key: 'ArrowUp', shiftKey: true })
  fireEvent.keyDown(fieldOf('F1 LIVE'), { key: 's', code: 'KeyS', ctrlKey: true })

  await waitFor(() => expect(saves).toHaveLength(1))
  // The main feed's 2 is taken from every diff: -3 gives -5, 6.5 gives 4.5, and 2 gives 0. The
  // rows go out in their loaded order, not in that of the table, and 19 is the default for a
  // session without a live timing offset.
  expect(saves[0]).toEqual({
    secret: 'staff',
    live_timing_sync_delay: 19,
    sync_offsets: [
      { streamData: ON_BOARD, diff: -5, diffV2: 4 },
      { streamData: STUDIO, diff: 4.5 },
      { streamData: MAIN, diff: 0 },
    ],
  })
})

test('a refused save is reported, and the edits stay', async () => {
  await open(401)
  fireEvent.click(screen.getByText('Set all onboards from current offset'))
  pressKey('KeyS', { ctrlKey: true })
  await screen.findByText("The offsets weren't saved: The service answered with status 401")
  // The shift to the main feed applies to the sent copy, so the field shows -3.00 and not -5.00.
  expect(fieldOf('ASH').value).toBe('-3.00')
})

test('a session that the service refuses says why it goes on loading', async () => {
  vi.stubGlobal('fetch', async () => new Response(null, { status: 404, statusText: 'Not Found' }))
  await renderOffsets()
  await screen.findByText(/^Error retrieving .*: Not Found$/)
})
