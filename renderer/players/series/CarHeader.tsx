/*
 * Lays a plate with position, driver, number and team over an on-board video. The stream's name
 * yields a car number through a pattern from the settings, and that number picks the participant
 * from the live timing session. Without a number, a session or a matching participant nothing is
 * drawn.
 */
import Box from '@mui/material/Box'
import { alpha } from '@mui/material/styles'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { FIAWEC_SERIES, type FIAWECLiveTimingState } from '../../../shared/fiawec/state.ts'
import { useContrastText } from '../../components/timing/customColors.ts'
import { DriverPositionTag } from '../../components/timing/DriverPositionTag.tsx'
import { figures } from '../../components/timing/timingStyle.ts'
import { useUniversalLiveTiming } from '../../components/timing/useUniversalLiveTiming.ts'
import { ensureContrastOverPicture } from '../../main_window/kit/contrast.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/** Says which car of the live FIA WEC session an on-board stream shows. */
export function CarHeader({ streamName }: { streamName: string }) {
  const number = findCarNumber(streamName, useConfig().config.fiawecOnboardCarNumberRegex)
  const [{ session }] = useUniversalLiveTiming<FIAWECLiveTimingState>(
    FIAWEC_SERIES,
    ['session'],
    number !== undefined,
  )
  const contrastText = useContrastText()
  // Both sides are compared as text, so a stream number `007` doesn't match a participant whose
  // number is 7.
  const car = session?.participants.find((one) => String(one.number) === number)
  if (!car) return null

  // `||` also replaces an empty colour with white.
  const color = car.category?.color || '#ffffff'
  // The plate is the colour that contrasts with the car's class, at 70% opacity. The text colour
  // is then adjusted to this plate, as the picture shines through it.
  const plate = alpha(contrastText(color), 0.7)
  const teamName = car.team?.name ?? undefined
  return (
    <Box
      role="group"
      aria-label="Car"
      style={{
        color: ensureContrastOverPicture(color, plate),
        backgroundColor: plate,
      }}
      sx={{
        position: 'absolute',
        inset: '0 auto auto 0',
        zIndex: 1,
        display: 'flex',
        alignItems: 'center',
        gap: 1.5,
        height: 50,
        px: 1.5,
        borderBottomRightRadius: 12,
        whiteSpace: 'nowrap',
        pointerEvents: 'none',
      }}
    >
      <DriverPositionTag
        line={car.position ?? 0}
        tla={car.driver?.shortName ?? number}
        teamName={teamName}
        teamColor={color}
      />
      <span style={{ ...figures, fontSize: 20, fontWeight: 800 }}>{number}</span>
      {teamName && <span style={{ fontSize: 16, fontWeight: 600 }}>{teamName}</span>}
    </Box>
  )
}

/** The pattern's first group. A pattern that doesn't compile gives way to the default one. */
export function findCarNumber(streamName: string | undefined, pattern: string): string | undefined {
  try {
    // `match` compiles the string and throws on a malformed pattern, which leads to the `catch`. A
    // valid pattern that finds nothing returns `undefined` without trying the default.
    return streamName?.match(pattern)?.[1]
  } catch {
    return streamName?.match(defaultConfig.fiawecOnboardCarNumberRegex)?.[1]
  }
}
