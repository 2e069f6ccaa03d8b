/*
 * Draws the cars on a ring that stands for one lap of time, in a window that can be transparent.
 * LiveTimingCircleOfDoom keeps the window's state and subscribes to the timing through
 * TimingPanel. Once the state yields a lap division, Circle derives the reference lap, the cars
 * and the pit window from it. It hands these to RingFace for the still parts and to RingField for
 * the cars, both on the same scale so that they line up.
 */
import Opacity from '@mui/icons-material/Opacity'
import RotateLeft from '@mui/icons-material/RotateLeft'
import RotateRight from '@mui/icons-material/RotateRight'
import IconButton from '@mui/material/IconButton'
import { useTheme } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { useCallback, useMemo, useState } from 'react'
import type { Config } from '../../../shared/config/config.ts'
import type { LiveTimingTopic, TrackStatus } from '../../../shared/liveTiming/state.ts'
import { getLookaheadMs } from '../../components/circle-of-doom/lookahead.ts'
import {
  applyCircleOfDoomColorCustomizations,
  circleOfDoomPaletteForMode,
} from '../../components/circle-of-doom/palette.ts'
import {
  FrameButtons,
  SHOWN_ON_HOVER_CLASS,
  TransparentWindowFrame,
} from '../../components/circuit/TransparentWindowFrame.tsx'
import { driverCode } from '../../components/drivers/driverNames.ts'
import { getTrackStatusCode, TrackStatusCode } from '../../components/timing/TrackStatusBadge.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'
import { LiveTimingUnavailable } from '../feed/LiveTimingUnavailable.tsx'
import { TimingPanel } from '../feed/TimingPanel.tsx'
import type { F1LiveTiming } from '../hooks/useF1LiveTiming.ts'
import { RingFace } from './RingFace.tsx'
import { RingField } from './RingField.tsx'
import { getLapDivision, getReferenceLap, type LapDivision } from './referenceLap.ts'
import { getRingCars } from './ringCars.ts'
import { useRingCircuit } from './useRingCircuit.ts'

interface CircleOfDoomState {
  /**
   * Null means that no car is picked; clicking the picked car again stores it.
   */
  readonly pickedDriver: string | null
  readonly clockwise: boolean
  /** The main process reads this when it opens the window. */
  readonly transparent: boolean
}

interface CircleProps {
  readonly timing: F1LiveTiming
  readonly division: LapDivision
  readonly isClockwise: boolean
  readonly pickedDriver: string | undefined
  readonly onPick: (driverNumber: string) => void
}

const WINDOW_TYPE = 'f1.live-timing.circle-of-doom'
const TOPICS = [
  'SessionInfo',
  'DriverList',
  'TimingData',
  'TrackStatus',
  'LapCount',
  'LapTimeSeries',
  'SegmentGapTimeSeries',
] as const

const NO_MINI_SECTORS = (
  <LiveTimingUnavailable
    title="No mini-sector times yet"
    description="The Circle of Doom places cars by their mini-sectors, and this session has sent none so far."
  />
)

/** Every car on one lap of time: the distance between two dots is the gap between the cars. */
export function LiveTimingCircleOfDoom() {
  useDocumentTitle('Circle of Doom — Ravelton')
  const { config } = useConfig()
  const { state, updateState } = useSetupWindowState<CircleOfDoomState>(WINDOW_TYPE)
  // The initial value is kept for as long as the window is open. A later change of the direction
  // setting therefore doesn't turn a ring that is on screen, and transparent keeps telling how
  // this window was opened even after the stored value has changed.
  const [opened] = useState({
    clockwise: config.circleOfDoomClockwise,
    transparent: state.transparent === true,
  })
  const isClockwise = state.clockwise ?? opened.clockwise

  // Clicking acts as a toggle: with '44' held, another click on '44' stores null, while a click on
  // '16' stores '16'. The held state is read inside the updater, so the callback doesn't depend on
  // the current pick and stays the same between renders.
  const pick = useCallback(
    (driverNumber: string) =>
      updateState((held) => ({
        pickedDriver: held.pickedDriver === driverNumber ? null : driverNumber,
      })),
    [updateState],
  )

  // The new transparency takes effect only when the window is reopened, so it is stored first. The
  // direction is stored with it, because the reopened window would otherwise start from the
  // setting, which may have changed since this one opened.
  function toggleTransparency(): void {
    updateState({ transparent: !opened.transparent, clockwise: isClockwise })
    void window.f1rv.setupManager.reopenWindowsOfType(WINDOW_TYPE)
  }

  // Holds no topic or one, so its length, 0 or 1, is enough to serve as the panel's key below.
  const positions: LiveTimingTopic[] = config.circleOfDoomPositionRefinement ? ['Position'] : []
  const lookahead = {
    windowMs: getLookaheadMs(config.circleOfDoomLookaheadSeconds),
    topics: ['SegmentGapTimeSeries' as const, ...positions],
  }
  return (
    <TransparentWindowFrame isTransparent={opened.transparent} onToggle={toggleTransparency}>
      {/* A subscription keeps its first topics, so a change of them needs a new panel. */}
      <TimingPanel
        key={positions.length}
        topics={[...TOPICS, ...positions]}
        readsEngine
        lookahead={config.liveTimingLookaheadEnabled ? lookahead : undefined}
      >
        {(timing) => {
          // Without a division there is no scale to place cars on, so Circle is mounted only once
          // there is one.
          const division = getLapDivision(timing.state)
          if (!division) return NO_MINI_SECTORS
          return (
            <Circle
              timing={timing}
              division={division}
              isClockwise={isClockwise}
              pickedDriver={state.pickedDriver ?? undefined}
              onPick={pick}
            />
          )
        }}
      </TimingPanel>
      <FrameButtons>
        <Tooltip title={isClockwise ? 'Run anticlockwise' : 'Run clockwise'}>
          <IconButton
            className={SHOWN_ON_HOVER_CLASS}
            onClick={() => updateState({ clockwise: !isClockwise })}
          >
            {isClockwise ? <RotateLeft /> : <RotateRight />}
          </IconButton>
        </Tooltip>
        <Tooltip title={opened.transparent ? 'Make opaque (T)' : 'Make transparent (T)'}>
          <IconButton className={SHOWN_ON_HOVER_CLASS} onClick={toggleTransparency}>
            <Opacity />
          </IconButton>
        </Tooltip>
      </FrameButtons>
    </TransparentWindowFrame>
  )
}

function Circle({ timing, isClockwise, pickedDriver, onPick, ...props }: CircleProps) {
  const { state, lookahead } = timing
  const { config } = useConfig()
  const { mode } = useTheme().palette
  const palette = useMemo(
    () =>
      applyCircleOfDoomColorCustomizations(
        circleOfDoomPaletteForMode(mode),
        config.colorCustomizations,
      ),
    [mode, config.colorCustomizations],
  )
  // RingFace is memoised and compares its props by identity. The division and the reference lap
  // are worked out again on each render, so equal results have to keep their old object or the
  // whole face would be drawn anew each time.
  const division = useDeepEqualMemo(props.division)
  const reference = useDeepEqualMemo(getReferenceLap(state, division))
  const circuit = useRingCircuit(state.SessionInfo)
  const scale = { reference, circuit, palette, lapAngle: isClockwise ? 360 : -360 }

  const cars = getRingCars(state, division, lookahead.patches)
  // The stored pick counts only while that car is among the cars on the ring. If it drops out, the
  // pit window and its note go too, but the stored pick remains and applies again if the car
  // returns.
  const picked = cars.find(({ driverNumber }) => driverNumber === pickedDriver)?.driverNumber
  const pitWindowSeconds =
    picked && config.circleOfDoomShowPitWindow
      ? getPitWindowSeconds(config, state.TrackStatus)
      : undefined

  // The order matters: the last line is reached only with a picked car and the pit window switched
  // on, which is exactly when pitWindowSeconds has a value.
  function getNote(): string {
    if (cars.length === 0) return 'No cars are running'
    if (!config.circleOfDoomShowPitWindow) return ''
    if (!picked) return 'Click a car to see its pit window'
    return `Pit window of ${driverCode(state.DriverList?.[picked], picked)}: ±${pitWindowSeconds} s`
  }

  return (
    <>
      <RingFace
        {...scale}
        division={division}
        lapCount={state.LapCount}
        sessionName={state.SessionInfo?.Name}
        note={getNote()}
      />
      <RingField
        {...scale}
        timing={timing}
        cars={cars}
        pickedDriver={picked}
        onPick={onPick}
        pitWindowSeconds={pitWindowSeconds}
      />
    </>
  )
}

/** A stop costs less while the field is slowed. */
function getPitWindowSeconds(config: Config, trackStatus: TrackStatus | undefined): number {
  // Both virtual safety car states share one value, so the window doesn't change size when the
  // ending is announced. Any other status, a missing one included, gets the usual seconds.
  switch (getTrackStatusCode(trackStatus)) {
    case TrackStatusCode.SAFETY_CAR:
      return config.circleOfDoomPitWindowSecondsSC
    case TrackStatusCode.VSC_DEPLOYED:
    case TrackStatusCode.VSC_ENDING:
      return config.circleOfDoomPitWindowSecondsVSC
    default:
      return config.circleOfDoomPitWindowSeconds
  }
}
