/*
 * Draws the header over an on-board camera's video: a timing card, a plain driver header, a
 * speedometer, or a header together with the speedometer. The outer component subscribes to the
 * driver's state and decides what may be shown; the inner one mounts only when there is timing to
 * show and steps through the car's telemetry frames. One scale, taken from the window's width, is
 * used for both kinds of header so that they shrink alike.
 */
import { useTheme } from '@mui/material/styles'
import { type CSSProperties, type ReactNode, useMemo } from 'react'
import type { F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import type { DriverTiming } from '../../../shared/liveTiming/driverTiming.ts'
import { DriverHeaderMode } from '../../../shared/players/records.ts'
import { translucent } from '../../components/timing/customColors.ts'
import { DriverCard, getCardDesignWidth } from '../../live-timing/grid/DriverCard.tsx'
import {
  TELEMETRY_FRAME_INTERVAL_MS,
  useTelemetryFrames,
} from '../../live-timing/hooks/useTelemetryFrames.ts'
import { useTimingPhase } from '../../live-timing/hooks/useTimingPhase.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useWindowSize } from '../../main_window/kit/useWindowSize.ts'
import { DriverHeader } from '../DriverHeader.tsx'
import { Speedometer } from './Speedometer.tsx'
import { useDriverState } from './useDriverState.ts'

interface OnboardTelemetryHeaderProps {
  stream: F1TVAdditionalStream
  season: string
  driverHeaderMode?: DriverHeaderMode
  speedometer?: boolean
}

interface DriverTelemetryProps {
  state: DriverTiming
  season?: number
  scale: number
  /** Shown in place of the card. */
  plainHeader?: ReactNode
  speedometer: boolean
}

/**
 * Passed to the card as the frame's duration while no telemetry frame is being played.
 */
const DURATION_WITHOUT_FRAME_MS = 600

/** The live timing of the car that an on-board camera sits on, or just its driver's name without any. */
export function OnboardTelemetryHeader(props: OnboardTelemetryHeaderProps) {
  const { stream, season, driverHeaderMode, speedometer = false } = props
  const { config } = useConfig()
  const state = useDriverState(String(stream.racingNumber))
  const { isWithheld } = useTimingPhase()
  const designWidth = getCardDesignWidth(config.telemetryShowCarTelemetry)
  // Shrinks only: a 300 px window with a 600 px design gives 0.5, while a 1200 px window stays at
  // 1.
  const scale = Math.min(useWindowSize().width / designWidth, 1)

  const style = { scale: String(scale), transformOrigin: 'top left' }
  const plainHeader = <DriverHeader stream={stream} season={season} style={style} />
  // The card needs a known driver, and it gives way when the user has asked for the plain header.
  const showsCard = state?.driver && driverHeaderMode !== DriverHeaderMode.DRIVER_HEADER
  // Without state, or while timing is withheld, the speedometer is dropped too. Otherwise the
  // telemetry part is worth mounting if either the card or the speedometer is wanted.
  if (!state || isWithheld || !(showsCard || speedometer)) return plainHeader

  return (
    <DriverTelemetry
      state={state}
      season={Number.parseInt(season, 10) || undefined}
      scale={scale}
      plainHeader={showsCard ? undefined : plainHeader}
      speedometer={speedometer}
    />
  )
}

/** It plays out the car's frames, so a frame never outlasts the timing that it came with. */
function DriverTelemetry({ state, season, scale, plainHeader, speedometer }: DriverTelemetryProps) {
  // The raw frames are split off from the timing, so the card receives only the single frame whose
  // turn it is.
  const { carData: frames, ...timing } = state
  const { timeframe } = useTelemetryFrames({ interval: TELEMETRY_FRAME_INTERVAL_MS, frames })
  // Undefined until a frame is being played; the card then gets no car data and the speedometer
  // draws nothing.
  const car = timeframe?.frame.Car
  const placement = useCardPlacement(scale)

  return (
    <>
      {plainHeader ?? (
        <DriverCard
          {...timing}
          season={season}
          carData={car}
          carDataDuration={timeframe?.duration ?? DURATION_WITHOUT_FRAME_MS}
          style={placement}
        />
      )}
      {speedometer && <Speedometer carData={car} />}
    </>
  )
}

function useCardPlacement(scale: number): CSSProperties {
  const { obcTimingAlignment, obcTimingTransparency, obcTimingBlur } = useConfig().config
  const background = useTheme().palette.background.default

  // Memoized so that the style stays the same object from frame to frame, and changes only with
  // the settings, the theme or the scale.
  return useMemo(() => {
    // Any alignment other than 'top' means the bottom. The same edge anchors the position and the
    // transform, so scaling doesn't pull the card away from it. The width makes up for the scale:
    // at 0.5 it is 200%, which shrinks back to the full width of the window.
    const edge = obcTimingAlignment === 'top' ? 'top' : 'bottom'
    return {
      position: 'absolute',
      [edge]: 0,
      left: 0,
      zIndex: 1,
      boxSizing: 'border-box',
      width: `${100 / scale}%`,
      scale: String(scale),
      transformOrigin: `${edge} left`,
      borderRadius: 0,
      backgroundColor: translucent(background, obcTimingTransparency),
      backdropFilter: obcTimingBlur ? 'blur(10px)' : undefined,
    }
  }, [obcTimingAlignment, obcTimingTransparency, obcTimingBlur, background, scale])
}
