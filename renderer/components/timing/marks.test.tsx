/*
 * Checks the text and colours of the timing marks, the position plate and the codes behind them.
 * Pure helpers such as `describeTimingValue` and `resolveTeamColor` are called directly, while
 * components are drawn by `renderPage` with a config that holds the user's colour customisations,
 * and their inline styles or attributes are read back. Many cases give several sources at once to
 * pin which one wins. The rule differs by mark: with two customisations of one type, a pill takes
 * the last and a tyre the first.
 */
import { act, screen } from '@testing-library/react'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { ColorCustomizationType as Type } from '../../../shared/config/colorCustomizations.ts'
import {
  DrsStatus,
  decodeAeroChannelFlags,
  drsStatusFromChannel,
} from '../../../shared/liveTiming/carChannels.ts'
import { SessionType } from '../../../shared/liveTiming/sessionInfo.ts'
import { teamColorTable } from '../../../shared/teams.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { DriverPositionTag } from './DriverPositionTag.tsx'
import { IndycarTyre, parseIndycarTyre } from './IndycarTyreIcon.tsx'
import { MiniSectorBars } from './MiniSectorBars.tsx'
import { TimingValuePill } from './TimingValuePill.tsx'
import { TyreIcon } from './TyreIcon.tsx'
import { resolveTeamColor } from './teamColor.ts'
import { describeTimingValue, type MarkedTimingValue } from './timingStatus.ts'
import { timingHues } from './timingStyle.ts'

describe('a time pill', () => {
  const lap = { type: 'last-lap-time', value: '1:23.456' } as const
  const interval = { type: 'interval', sessionType: SessionType.RACE } as const

  // Each row names the expected text, then the statuses that colour the background and the text. A
  // car status beats a best flag, so a personal best in the pit is filled as `inPit`. The limits
  // are inclusive: 9:00.000 is 540 seconds and still shown, 9:00.001 becomes a dash; +1.000 is
  // within DRS range, +1.001 is not. A gap of zero never counts as within range.
  test.each<[MarkedTimingValue, text: string, fill?: string, ink?: string]>([
    [lap, '1:23.456'],
    [{ ...lap, personalFastest: true, overallFastest: true }, '1:23.456', 'overallFastest'],
    [{ ...lap, personalFastest: true, inPit: true }, 'IN PIT', 'inPit'],
    [{ ...lap, inPit: true, retired: true }, 'RETIRED', 'retired'],
    [{ ...lap, value: '9:00.000' }, '9:00.000'],
    [{ ...lap, value: '9:00.001' }, '—'],
    [{ type: 'gap-to-leader', value: 'LAP 12' }, '—'],
    [{ type: 'sector', value: '' }, ''],
    [{ type: 'sector', value: '25.123', notImproved: true }, '25.123', undefined, 'notImproved'],
    [{ ...interval, value: '+1.000' }, '+1.000', 'withinDRS'],
    [{ ...interval, value: '+1.001' }, '+1.001'],
    [{ ...interval, value: '+0.000' }, '+0.000'],
    [{ ...interval, value: '+1 LAP' }, '+1 LAP'],
    [{ ...interval, value: '+0.987', sessionType: SessionType.QUALIFYING }, '+0.987'],
    [{ ...interval, value: '+0.987', type: 'gap-to-leader' }, '+0.987'],
  ])('of %j', (marked, text, fill = undefined, ink = undefined) => {
    // A row that leaves out `fill` or `ink` still asserts it, as undefined, so an unexpected
    // colour fails the test.
    expect(describeTimingValue(marked)).toMatchObject({ text, fill, ink })
  })

  test("takes the user's last colour, a preview's above that, and survives one it can't read", async () => {
    const custom = (colorHex: string) => ({ type: Type.OVERALL_BEST, colorHex })
    await renderPage(
      <>
        <TimingValuePill {...lap} overallFastest />
        <TimingValuePill {...lap} overallFastest colorCustomizations={[custom('teal')]} />
      </>,
      { config: { colorCustomizations: [custom('#111111'), custom('#222222')] } },
    )
    // Both pills show the same text, so they are told apart by document order: first the one that
    // has just the config, then the one with its own list.
    const fills = screen.getAllByText('1:23.456').map(({ style }) => style.backgroundColor)
    expect(fills).toEqual(['#222222', 'teal'])
  })
})

test('mini-sectors are coloured by status, and one customisation covers stopped and retired', async () => {
  // One bar is expected for each segment, in this order. The 0 leaves its bar without an inline
  // background, hence the empty string below.
  const Segments = [2049, 2052, 2068, 0].map((Status) => ({ Status }))
  const colorCustomizations = [{ type: Type.OUT_OR_RETIRED, colorHex: '#123456' }]
  const { container } = await renderPage(<MiniSectorBars sector={{ Segments }} />, {
    config: { colorCustomizations },
  })

  const bars = [...container.querySelectorAll<HTMLElement>('span > span')]
  expect(bars.map(({ style }) => style.backgroundColor)).toEqual([
    timingHues.personalBest[500],
    '#123456',
    '#123456',
    '',
  ])
})

test("a tyre's ring takes the override, else the user's first colour, else the compound's", async () => {
  // Two colours for one compound show that the first entry is used. Neither applies to the
  // hypersoft tyre, which has no customisation type and falls back to its entry in `COMPOUNDS`.
  const colorCustomizations = ['#00ff00', '#0000ff'].map((colorHex) => ({
    type: Type.SOFT_TIRE,
    colorHex,
  }))
  await renderPage(
    <>
      <TyreIcon compound="SOFT" colorOverride="#ffffff" />
      <TyreIcon compound="SOFT" />
      <TyreIcon compound="HYPERSOFT" />
      <TyreIcon compound="SLICK" />
    </>,
    { config: { colorCustomizations } },
  )
  const faces = screen
    .getAllByRole('img')
    .map((icon) => [icon.textContent, icon.querySelector('path')?.getAttribute('fill')])
  // For the unknown "SLICK" the fill is null, not undefined: the icon still has a path, but one
  // without a `fill` attribute.
  expect(faces).toEqual([
    ['S', '#ffffff'],
    ['S', '#00ff00'],
    ['HS', '#FFB3C3'],
    ['', null],
  ])
})

test('a plate shows a change of position for four seconds from the latest change', async () => {
  const plateAt = (line: string) => <DriverPositionTag line={line} tla="VAR" />
  const { container, rerender } = await renderPage(plateAt('7'))
  // The clock is faked only after the awaited first render, which therefore runs in real time. The
  // changes come later, so their timers are under the test's control.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const changeAfter = (ms: number) => {
    // `act` flushes the state updates that the timers cause, so the attribute is read after React
    // has applied them.
    act(() => vi.advanceTimersByTime(ms))
    return container.querySelector<HTMLElement>('.position')?.dataset.change
  }

  // The first position is not a change, so the plate starts unmarked.
  expect(changeAfter(0)).toBeUndefined()
  rerender(plateAt('5'))
  expect(changeAfter(3000)).toBe('gain')
  rerender(plateAt('6'))
  // This is 6999 ms after the first change. A timer left over from that one would have removed the
  // mark 1000 ms into the second, so each change must restart the four seconds.
  expect(changeAfter(3999)).toBe('loss')
  expect(changeAfter(1)).toBeUndefined()
})

test("a team's colour is the user's, else the feed's, else the built-in one", () => {
  const { teamName = '', colorHex } = teamColorTable[0] ?? {}
  // The upper-case name shows that teams are matched without regard to case.
  const colorCustomizations = [
    { type: Type.TEAM, teamName: teamName.toUpperCase(), colorHex: '#abc' },
  ]
  // In the third case neither the team nor the customisation has a name; two missing names must
  // not match, so the feed's colour stands and its `#` is not doubled. In the fourth an empty feed
  // colour gives way to the table's.
  expect([
    resolveTeamColor({ teamName, liveTimingColor: '123456', colorCustomizations }),
    resolveTeamColor({ teamName, liveTimingColor: '123456' }),
    resolveTeamColor({
      liveTimingColor: '#123456',
      colorCustomizations: [{ type: Type.TEAM, colorHex: '#abc' }],
    }),
    resolveTeamColor({ teamName, liveTimingColor: '' }),
    resolveTeamColor({}),
  ]).toEqual(['#abc', '#123456', '#123456', colorHex, '#909090'])
})

test("the feeds' codes for wings and tyres are read", () => {
  const { ENABLED, ELIGIBLE, NOT_ELIGIBLE, DISABLED } = DrsStatus
  expect([12, 8, 9, 4, 1, undefined].map(drsStatusFromChannel)).toEqual([
    ENABLED,
    ELIGIBLE,
    ELIGIBLE,
    NOT_ELIGIBLE,
    DISABLED,
    NOT_ELIGIBLE,
  ])
  // Three bits are set but two names are expected, so bits and flags do not pair off one to one.
  const setFlags = Object.entries(decodeAeroChannelFlags(2 + 8 + 32)).filter(([, isSet]) => isSet)
  expect(setFlags.map(([name]) => name)).toEqual(['StraightLineModeFrontWing', 'OvertakeActive'])
  expect(['WX', 'A', 'p'].map(parseIndycarTyre)).toEqual([
    IndycarTyre.WET,
    IndycarTyre.ALTERNATE,
    IndycarTyre.UNKNOWN,
  ])
})

test('a best flag colours a time, but not an empty value', () => {
  // Only the value varies, so the second result shows that a flag left on an empty value is
  // ignored.
  const fillOf = (value: string) =>
    describeTimingValue({ type: 'last-lap-time', value, personalFastest: true }).fill
  expect([fillOf('1:31.204'), fillOf('')]).toEqual(['personalFastest', undefined])
})
