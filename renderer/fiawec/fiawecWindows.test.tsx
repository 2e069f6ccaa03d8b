/*
 * Tests the display rules of the FIA WEC windows that are easy to break: gap texts, the delayed
 * session clock, the sound for new messages, the orientation of the lap grid and the sector
 * colours of the map. The gap test calls its formatter directly. The others render a component
 * through renderPage, with config or IPC answers where these are needed, and check the DOM or the
 * calls to play.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { FIAWECSession, FIAWECTrackOutline } from '../../shared/fiawec/state.ts'
import { formatFIAWECGap } from '../../shared/fiawec/timeText.ts'
import { FIAWECLiveTimingChannel } from '../../shared/ipc/fiawecLiveTiming.ts'
import { renderPage } from '../../test/support/pages.tsx'
import { TRACK_SECTOR_COLORS } from '../components/circuit/TrackOutline.tsx'
import { LapGrid } from '../components/lap-grid/LapGrid.tsx'
import { FIAWECSessionClock } from './header/FIAWECSessionClock.tsx'
import { FIAWECTrackMap } from './map/FIAWECTrackMap.tsx'
import { RaceControlMessageList } from './RaceControlMessageList.tsx'

// A lap count of 1 or more wins over the time, while 0 and null fall back to it. The 999.6 case
// makes sure that rounding carries over into the seconds.
test.each<[timeMs: number | null, laps: number | null, text: string]>([
  [61_234, null, '+1:01.234'],
  [5123, 0, '+5.123'],
  [999.6, null, '+1.000'],
  [900, 1, '+1 LAP'],
  [null, 3, '+3 LAPS'],
  [0, null, '—'],
])('a gap of %s ms and %s laps reads %s', (timeMs, laps, text) => {
  expect(formatFIAWECGap(timeMs, laps)).toBe(text)
})

// The delay moves the clock back by 30 s. At -213 s the window stands 243 s before the start,
// which is 04:03. At 5430 s it has seen 5400 s, or 01:30:00, and 21600 - 5400 = 16200 s remain, or
// 04:30:00.
test.each<[sinceStartSeconds: number, text: string]>([
  [-7479, 'TO START02:05:09'],
  [-213, 'TO START04:03'],
  [5430, 'Elapsed / remaining01:30:00 / 04:30:00'],
])('%i s after the start, the clock of a window 30 s behind reads %s', async (seconds, text) => {
  const startsAt = '2026-06-13T14:00:00Z'
  // Set before rendering, because the component reads the time for its first state.
  vi.setSystemTime(Date.parse(startsAt) + 1000 * seconds)
  // Runs even when the expectation fails, so the changed date can't reach the next case.
  onTestFinished(() => void vi.useRealTimers())
  // Has just the fields needed here, hence the cast below. With no actual start time or final
  // duration, the clock falls back to startsAt and duration.
  const session = { startsAt, duration: 21_600, liveStatus: { isStarted: seconds > 0 } }
  await renderPage(<FIAWECSessionClock session={session as FIAWECSession} delayMs={30_000} />)
  expect(screen.getByRole('group').textContent).toBe(text)
})

test('a full list still sounds for a new message, but not for its first or an older one', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  // Newest first and 60 long each time, so the length can't reveal a new message.
  const listUpTo = (newest: number) => (
    <RaceControlMessageList
      raceControlMessages={Array.from({ length: 60 }, (_, index) => ({
        id: newest - index,
        text: `Message ${newest - index}`,
        backgroundColor: '#3b82f6',
        dayTime: null,
        lapNumber: null,
        kind: 'message',
      }))}
    />
  )
  const { rerender } = await renderPage(<RaceControlMessageList />, {
    config: { telemetryRCMAudioNotificationEnabled: true },
  })
  // The first list has no predecessor, so it is silent. It holds 200 down to 141, so 197 is
  // already known when it becomes the newest. The list from 197 down lacks 198, which therefore
  // sounds.
  rerender(listUpTo(200))
  rerender(listUpTo(197))
  expect(play).not.toHaveBeenCalled()
  rerender(listUpTo(198))
  expect(play).toHaveBeenCalledOnce()
})

test("the lap grid's corner reverses the laps and swaps the axes", async () => {
  const car = (number: string, laps: number[]) => {
    return {
      key: number,
      number,
      color: 'red',
      laps: new Map(laps.map((n) => [n, `${number}.${n}`])),
    }
  }
  // Lap 2 is missing for car 7, and car 5 has no laps, yet both must still get their row or
  // column.
  await renderPage(<LapGrid cars={[car('7', [1, 3]), car('5', [])]} renderLap={String} />)
  const expectRows = (...rows: string[]) =>
    waitFor(() => {
      const texts = screen.getAllByRole('row').map((row) => row.textContent)
      // Rows without text are left out of the comparison.
      expect(texts.filter(Boolean)).toEqual(rows)
    })

  // '37.3' is lap number 3 followed by car 7's text for it, '7.3'.
  await expectRows('Lap#7—#5—', '37.3', '2', '17.1')
  fireEvent.click(screen.getByRole('button'))
  await expectRows('Lap#7—#5—', '17.1', '2', '37.3')
  fireEvent.contextMenu(screen.getByRole('button'))
  await expectRows('CarLap 1Lap 2Lap 3', '#7—7.17.3', '#5—')
})

test("the track map draws each sector in that sector's colour", async () => {
  // Each feature begins at an x of its own.
  const features = ['sector-2', 'track', 'sector-3', 'sector-1'].map((id, index) => ({
    type: 'Feature' as const,
    id,
    properties: {},
    geometry: {
      type: 'LineString' as const,
      coordinates: [
        [10 * index, 0],
        [50, 70],
      ] as const,
    },
  }))
  const outline: FIAWECTrackOutline = { type: 'FeatureCollection', features }
  await renderPage(<FIAWECTrackMap raceId="9" positions={[]} participants={[]} />, {
    answers: { [FIAWECLiveTimingChannel.GET_TRACK_MAP]: () => outline },
  })
  // The image appears once the outline has been answered; before that there are no paths to query.
  await screen.findByRole('img')
  const starts = TRACK_SECTOR_COLORS.map(
    (color) => document.querySelector(`path[stroke="${color}"]`)?.getAttribute('d')?.split(' ')[0],
  )
  // The features are deliberately out of order: sector-1 has index 3 and begins at x = 30,
  // sector-2 at 0 and sector-3 at 20. Matching by index instead of id would fail here.
  expect(starts).toEqual(['M30', 'M0', 'M20'])
})
