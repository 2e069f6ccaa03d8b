/*
 * Renders the timing table from small handmade states and checks the text of its cells, the marks
 * on its rows, how much it renders again and how the keyboard moves through it. The helpers at the
 * top each build only the part of the state that a case needs, mostly for driver 1, and the
 * results are read back from the rows on the page.
 */
import { fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Config } from '../../../shared/config/config.ts'
import { F1LiveTimingTableColumn as Id } from '../../../shared/config/tableColumns.ts'
import type { F1LiveTimingState, TimingLine } from '../../../shared/liveTiming/state.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { timingHues } from '../../components/timing/timingStyle.ts'
import type { FieldProps } from '../fieldProps.ts'
import { f1TimingTableColumnOrder, f1TimingTableColumns } from './f1Columns.ts'
import { TimingTable } from './TimingTable.tsx'

const ROOM = { width: 1440, height: 900 }

function table(state: F1LiveTimingState, columns: Id[], props?: Partial<FieldProps>) {
  return <TimingTable state={state} columns={columns} room={ROOM} {...props} />
}

/**
 * The second argument lands beside Lines in TimingData, which is where the session part and the
 * numbers of entries belong.
 */
function lines(Lines: Record<string, TimingLine>, rest?: F1LiveTimingState['TimingData']) {
  return { TimingData: { Lines, ...rest } }
}

function rows() {
  return [...document.querySelectorAll<HTMLTableRowElement>('tbody tr')]
}

/**
 * Each argument is the lap count of one stint of driver 1, oldest first; no arguments give an
 * empty list of stints, which is not the same as no data.
 */
const stints = (...laps: number[]) => ({
  TimingAppData: {
    Lines: { 1: { Stints: laps.map((TotalLaps) => ({ Compound: 'SOFT', TotalLaps })) } },
  },
})
const bestSectors = (...values: string[]) => ({
  TimingStats: { Lines: { 1: { BestSectors: values.map((Value) => ({ Value })) } } },
})
/**
 * One item for each part of qualifying. With SessionPart 2 the second is read, hence +0.200 and
 * +0.020 below; without a part neither is used.
 */
const partGaps = [
  { TimeDiffToFastest: '+0.100', TimeDifftoPositionAhead: '+0.010' },
  { TimeDiffToFastest: '+0.200', TimeDifftoPositionAhead: '+0.020' },
]
const trapSpeed = (Value: string) => lines({ 1: { Speeds: { ST: { Value } } } })

// The three sectors add up to 83.368 seconds, or 1:23.368, and two of them give no time at all. A
// sent count of 0 pit stops wins over two stints; without a count, three stints mean 2 stops, no
// stints mean 0, and no data gives a question mark. Grid place 5 and position 2 make 3 places
// gained. A speed of 312 km/h is about 193.9 mph, and the expected 193 shows that the fraction is
// cut off.
test.each<[column: Id, text: string, state: F1LiveTimingState, config?: Partial<Config>]>([
  [Id.GAP_TO_LEADER, '+0.200', lines({ 1: { Stats: partGaps } }, { SessionPart: 2 })],
  [Id.GAP_TO_LEADER, '—', lines({ 1: { Stats: partGaps } })],
  [Id.GAP_TO_LEADER, '—', lines({ 1: { TimeDiffToFastest: '', GapToLeader: '+1.000' } })],
  [Id.INTERVAL, '+0.020', lines({ 1: { Stats: partGaps } }, { SessionPart: 2 })],
  [Id.THEORETICAL_BEST_LAP_TIME, '1:23.368', bestSectors('25.123', '30.456', '27.789')],
  [Id.THEORETICAL_BEST_LAP_TIME, '', bestSectors('25.123', '30.456')],
  [Id.PIT_STOPS, '0', { ...stints(5, 6), ...lines({ 1: { NumberOfPitStops: 0 } }) }],
  [Id.PIT_STOPS, '2', stints(5, 6, 7)],
  [Id.PIT_STOPS, '0', stints()],
  [Id.PIT_STOPS, '?', {}],
  [Id.SMALL_TIRE_HISTORY, '5S4S3S', stints(1, 2, 3, 4, 5)],
  [Id.TIRE_HISTORY, '2S1S0000', stints(1, 2)],
  [
    Id.POSITION_DIFF,
    '3',
    { ...lines({ 1: { Position: '2' } }), TimingAppData: { Lines: { 1: { GridPos: '5' } } } },
  ],
  [Id.POSITION_DIFF, 'N/A', lines({ 1: { Position: '2' } })],
  [
    Id.DRIVER_FULL_NAME,
    'Izumori Haruki',
    {
      DriverList: {
        1: { FirstName: 'Haruki', LastName: 'Izumori', NameFormat: 'LastNameIsPrimary' },
      },
    },
  ],
  [Id.ST_SPEED, '312 km/h', trapSpeed('312')],
  [Id.ST_SPEED, '193 mph', trapSpeed('312'), { units: 'british' }],
  [Id.ST_SPEED, '', trapSpeed('0')],
])('the column %s reads "%s"', async (column, text, state, config = {}) => {
  // The bare line for driver 1 gives a row to the cases that bring no timing data. The merge is
  // shallow, so a case with its own TimingData replaces it whole.
  await renderPage(table({ ...lines({ 1: {} }), ...state }, [column]), { config })
  expect(rows()[0]?.textContent).toBe(text)
})

test('each speed column shows its own trap', async () => {
  // Every value is different, so a column that reads the wrong trap or mixes up latest and best
  // shows at once.
  const traps = (...values: number[]) => {
    const [I1, I2, FL, ST] = values.map((value) => ({ Value: String(value) }))
    return { I1, I2, FL, ST }
  }
  const state = {
    ...lines({ 1: { Speeds: traps(281, 292, 303, 314) } }),
    TimingStats: { Lines: { 1: { BestSpeeds: traps(285, 296, 307, 318) } } },
  }
  const columns = f1TimingTableColumnOrder.filter((id) => /^(best-)?(i1|i2|fl|st)-speed$/.test(id))
  await renderPage(table(state, columns))
  const speeds = [...(rows()[0]?.cells ?? [])].map((cell) => Number.parseInt(cell.textContent, 10))
  // The row ends with one cell more than the columns asked for, so the last is left out.
  expect(speeds.slice(0, -1)).toEqual([281, 292, 303, 314, 285, 296, 307, 318])
})

test('car data are shown from the current frame, with missing and wild pedal readings tamed', async () => {
  // Channel 4 gives the first bar of a car and channel 5 the second. A reading of 104 counts as 0,
  // 130 is held to 100, 55 stays as it is and -5 is raised to 0. In channel 3, 0 reads N and 9
  // reads R. Driver 3 has no car data and gets question marks and no bars.
  const Cars = {
    1: { Channels: { 3: 0, 4: 104, 5: 130 } },
    2: { Channels: { 3: 9, 4: 55, 5: -5 } },
  }
  const CarData = { Entries: [{ Utc: new Date().toISOString(), Cars }] }
  await renderPage(table({ ...lines({ 1: {}, 2: {}, 3: {} }), CarData }, [Id.GEAR, Id.PEDALS]))

  const bars = await screen.findAllByRole('progressbar')
  expect(bars.map((bar) => bar.getAttribute('aria-valuenow'))).toEqual(['0', '100', '55', '0'])
  expect(rows().map((row) => row.textContent)).toEqual(['N', 'R', '??'])
})

test('every column stands a driver of whom nothing is known, and an id without a column is skipped', async () => {
  // A shared layout can hold any text.
  await renderPage(table(lines({ 1: {} }), [...Object.values(Id), 'constructor' as Id]))
  // The id "constructor" is a name that every plain object inherits, so a lookup in one would find
  // something for it. It must add neither a title nor a cell.
  const titles = screen.getAllByRole('columnheader').map(({ title }) => title)

  expect(new Set(titles).size).toBe(51)
  expect(f1TimingTableColumnOrder).toHaveLength(51)
  expect(rows()[0]?.cells).toHaveLength(52)
})

test('in qualifying the rows tell who is out, who is in danger and who is fastest of the rest', async () => {
  const best = (Value: string) => ({ BestLapTime: { Value } })
  // Driver 4 has the best time but is knocked out, so the purple goes to the fastest of the rest.
  // Drivers 5 and 6 share 1:21.000 and both get it.
  const field = {
    4: { Position: '10', KnockedOut: true, ...best('1:20.000') },
    5: { Position: '2', ...best('1:21.000') },
    6: { Position: '1', ...best('1:21.000') },
    7: { Position: '3', ...best('1:22.000') },
  }
  // Only two drivers go on from part 2, so the third place is in danger and the first two aren't.
  // The driver already out is dimmed and not marked as in danger.
  const state = lines(field, { SessionPart: 2, NoEntries: [4, 3, 2] })
  await renderPage(table(state, [Id.BEST_LAP_TIME]))

  const looks = rows().map((row) => {
    const { driver, dimmed, danger } = row.dataset
    const isPurple =
      row.querySelector('span')?.style.backgroundColor === timingHues.overallBest[500]
    return `${driver} dimmed:${dimmed} danger:${danger} purple:${isPurple}`
  })
  expect(looks).toEqual([
    '6 dimmed:false danger:false purple:true',
    '5 dimmed:false danger:false purple:true',
    '7 dimmed:false danger:true purple:false',
    '4 dimmed:true danger:false purple:false',
  ])
})

test("a change to one driver doesn't render another's row", async () => {
  const columns = [Id.LAPS_DRIVEN]
  const definition = f1TimingTableColumns.get(Id.LAPS_DRIVEN)
  // The same object is used in both renders, as an unchanged line would be; a fresh copy with
  // equal values wouldn't test the same thing.
  const steady = { NumberOfLaps: 3 }
  const { rerender } = await renderPage(
    table(lines({ 1: steady, 2: { NumberOfLaps: 3 } }), columns),
  )
  // A row reads each column's component once when it renders.
  const Component = definition?.Component
  // The getter counts how often a row reads the component. It is put in place after the first
  // render, so a count of 1 means that only driver 2's row rendered again.
  const reads = vi.fn(() => Component)
  Object.defineProperty(definition, 'Component', { get: reads })

  rerender(table(lines({ 1: steady, 2: { NumberOfLaps: 4 } }), columns))
  expect(rows().map((row) => row.textContent)).toEqual(['3', '4'])
  expect(reads).toHaveBeenCalledTimes(1)
})

test('the table is one stop of the Tab key, in which arrows and Enter pick a driver', async () => {
  const onDriverClick = vi.fn()
  const state = lines({ 1: { Position: '2' }, 44: { Position: '1' }, 63: { Position: '3' } })
  await renderPage(table(state, [Id.DRIVER_TLA], { onDriverClick }))
  const stops = document.querySelectorAll<HTMLElement>('[aria-label="Timing"] [tabindex="0"]')
  expect(stops).toHaveLength(1)

  stops[0]?.focus()
  // The order by position is 44, 1, 63, and the focus starts on 44. Two steps down lead to 63, the
  // third stays there because the list doesn't wrap, and one step up leads back to 1, which Enter
  // picks. With wrapping, the pick would be 63.
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Enter'])
    fireEvent.keyDown(document.activeElement ?? document.body, { key })
  expect(onDriverClick.mock.calls).toEqual([['1']])
})
