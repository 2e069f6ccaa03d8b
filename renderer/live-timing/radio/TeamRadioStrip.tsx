/*
 * Draws the session's radio clips as a row of buttons that scrolls sideways, newest first, where
 * each button starts or stops its clip. getRadioClips picks the captures that can be played, and
 * the team radio window uses it too, to tell whether there is anything to show. Playback belongs
 * to useClipPlayer, which names the playing clip by its path; the strip only compares paths to
 * mark the pressed button.
 */
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import StopRounded from '@mui/icons-material/StopRounded'
import ButtonBase from '@mui/material/ButtonBase'
import { styled } from '@mui/material/styles'
import { memo, type WheelEvent } from 'react'
import { listEntries } from '../../../shared/liveTiming/feedList.ts'
import { seasonFromSessionInfo } from '../../../shared/liveTiming/sessionInfo.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { DriverAvatar } from '../../components/drivers/DriverAvatar.tsx'
import { driverCode } from '../../components/drivers/driverNames.ts'
import { withZone } from '../../components/timing/trackTime.ts'
import { KEYS_SIDEWAYS, moveInList } from '../../main_window/kit/moveInList.ts'
import { TimestampDisplay } from '../../main_window/kit/TimestampDisplay.tsx'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { useDriverColor } from '../panels/panelDrivers.tsx'
import { useClipPlayer } from './useClipPlayer.ts'

type TeamRadioStripProps = Pick<F1LiveTimingState, 'TeamRadio' | 'DriverList' | 'SessionInfo'>

export const TEAM_RADIO_HEIGHT_PX = 70

const moveInClips = moveInList('button', KEYS_SIDEWAYS)

/**
 * Overflow is automatic sideways and hidden vertically, so a long row of clips scrolls within the
 * fixed height.
 */
const Strip = styled('section')({
  display: 'flex',
  flex: 'none',
  alignItems: 'center',
  gap: 8,
  height: TEAM_RADIO_HEIGHT_PX,
  marginBlock: 'auto',
  paddingInline: 12,
  overflow: 'auto hidden',
  scrollbarWidth: 'thin',
})

/**
 * Without flex none the clips would shrink to fit the strip instead of making it scroll. The look
 * of a playing clip hangs on aria-pressed, so that attribute has to stay on the button.
 */
const Clip = styled(ButtonBase)(({ theme: { palette } }) => ({
  flex: 'none',
  gap: 8,
  padding: '4px 8px 4px 4px',
  border: `1px solid ${palette.divider}`,
  borderRadius: 25,
  backgroundColor: palette.background.paper,
  textAlign: 'left',
  '&:hover, &.Mui-focusVisible': { borderColor: palette.text.secondary },
  '&[aria-pressed=true]': { borderColor: palette.primary.main, color: palette.primary.main },
  '& b': { display: 'block', fontFamily: DISPLAY_FONT, fontSize: 15 },
  '& time': { display: 'block', color: palette.text.secondary, fontSize: 11 },
}))

/** The clips that can be played, newest first. */
export function getRadioClips(teamRadio: F1LiveTimingState['TeamRadio']) {
  // The index is taken before captures without a path are dropped, so a clip keeps its index,
  // which is its React key, as newer ones are added. Of captures 0, 1 and 2 with no path in 1, the
  // result holds 2 and 0.
  return listEntries(teamRadio?.Captures)
    .flatMap(({ Path, RacingNumber = '', Utc }, index) =>
      Path ? { index, path: Path, driverNumber: RacingNumber, utc: Utc } : [],
    )
    .toReversed()
}

/**
 * Takes the three parts of the state it reads and not the whole state, so that updates to other
 * topics leave the strip alone.
 */
export const TeamRadioStrip = memo(function TeamRadioStrip(props: TeamRadioStripProps) {
  const { TeamRadio, DriverList, SessionInfo } = props
  const { playingPath, toggle } = useClipPlayer(SessionInfo?.Path ?? '')
  const colorOf = useDriverColor(DriverList)
  const season = seasonFromSessionInfo(SessionInfo)

  return (
    <Strip aria-label="Team radio" onWheel={scrollSideways} onKeyDown={moveInClips}>
      {getRadioClips(TeamRadio).map(({ index, path, driverNumber, utc }, place) => {
        const tla = driverCode(DriverList?.[driverNumber], driverNumber)
        const isPlaying = path === playingPath
        // Only the newest clip is a stop of the Tab key. The others have tabIndex -1 and are
        // reached from there through the strip's key handler.
        return (
          <Clip
            key={index}
            tabIndex={place === 0 ? 0 : -1}
            aria-pressed={isPlaying}
            onClick={() => toggle(path)}
          >
            <DriverAvatar tla={tla} season={season} color={colorOf(driverNumber)} />
            <span>
              <b>{tla}</b>
              {utc && (
                <TimestampDisplay timestamp={withZone(utc)} showDate={false} disableTooltip />
              )}
            </span>
            {isPlaying ? <StopRounded /> : <PlayArrowRounded />}
          </Clip>
        )
      })}
    </Strip>
  )
})

/** Most mice have no horizontal wheel. */
function scrollSideways({ currentTarget, deltaX, deltaY }: WheelEvent): void {
  // Turns a vertical turn of the wheel into sideways movement: a deltaY of 100 adds 100 to
  // scrollLeft. When deltaX isn't 0 the browser already scrolls the strip sideways, and adding
  // deltaY would move it further than asked.
  if (deltaX === 0) currentTarget.scrollLeft += deltaY
}
