/*
 * Draws the bar above the IndyCar table from a single heartbeat: session kind, event, clocks, laps
 * and current flag. Two tables give each flag its label and default colour, and a third links the
 * user's colour settings to flags. The flag text of the heartbeat is matched against the
 * enumeration before any lookup, so the badge has a label for whatever arrives.
 */
import { deepOrange, green, lightBlue, red, yellow } from '@mui/material/colors'
import Typography from '@mui/material/Typography'
import { memo } from 'react'
import { ColorCustomizationType } from '../../shared/config/colorCustomizations.ts'
import { type ErpHeartBeat, IndycarFlag } from '../../shared/indycar/state.ts'
import { formatTimeToGo, getSessionKind } from '../../shared/indycar/timeText.ts'
import { useCustomColors } from '../components/timing/customColors.ts'
import { FlagBadge } from '../components/timing/FlagBadge.tsx'
import { figures } from '../components/timing/timingStyle.ts'
import { HeaderBar, HeaderTitle } from '../components/timing-window/header/HeaderBar.tsx'
import { HeaderStat } from '../components/timing-window/header/HeaderStat.tsx'

const FLAG_LABELS = {
  [IndycarFlag.GREEN]: 'Track Clear',
  [IndycarFlag.YELLOW]: 'Yellow Flag',
  [IndycarFlag.RED]: 'Red Flag',
  [IndycarFlag.UNFLAGGED]: 'Unflagged',
  [IndycarFlag.WHITE]: 'White Flag',
  [IndycarFlag.CHECKERED]: 'Checkered',
  [IndycarFlag.WARM]: 'Warmup',
  [IndycarFlag.COLD]: 'Cold',
}

/**
 * Unflagged, white and checkered share one default colour, so the label has to tell them apart.
 */
const FLAG_COLORS = {
  [IndycarFlag.GREEN]: green[500],
  [IndycarFlag.YELLOW]: yellow[500],
  [IndycarFlag.RED]: red[500],
  [IndycarFlag.UNFLAGGED]: '#fff',
  [IndycarFlag.WHITE]: '#fff',
  [IndycarFlag.CHECKERED]: '#fff',
  [IndycarFlag.WARM]: deepOrange[300],
  [IndycarFlag.COLD]: lightBlue[300],
}

/**
 * White, checkered, warm and cold have no colour setting linked to them.
 */
const FLAG_BY_CUSTOMIZATION = {
  [ColorCustomizationType.GREEN_FLAG]: IndycarFlag.GREEN,
  [ColorCustomizationType.YELLOW_FLAG]: IndycarFlag.YELLOW,
  [ColorCustomizationType.RED_FLAG]: IndycarFlag.RED,
  [ColorCustomizationType.TRACK_STATUS_UNKNOWN]: IndycarFlag.UNFLAGGED,
}

/**
 * `memo` compares the heartbeat by reference. The feed merges frames field by field, so a frame
 * without heartbeats leaves the same object in place and the header needn't be drawn again.
 */
export const IndycarSessionHeader = memo(function IndycarSessionHeader({
  heartbeat,
}: {
  heartbeat: ErpHeartBeat
}) {
  // With `totalLaps` at 0 the lap stat shows the completed count alone, `12` rather than `12 / 0`.
  // The track time loses its last colon and two digits, so `14:05:09` reads `14:05`.
  const { completedLaps, totalLaps } = heartbeat
  return (
    <HeaderBar>
      <HeaderTitle>
        <IndycarSessionKindLabel preamble={heartbeat.header.preamble} />
        <div>
          <h1>{heartbeat.eventName}</h1>
          <p>{heartbeat.trackName}</p>
        </div>
      </HeaderTitle>
      <HeaderStat large title="Remaining" value={formatTimeToGo(heartbeat.overallTimeToGo)} />
      <HeaderStat large title="Track time" value={heartbeat.timeOfDay.replace(/:\d\d$/, '')} />
      <HeaderStat
        large
        title="Lap"
        value={
          <>
            {completedLaps}
            {totalLaps > 0 && <small> / {totalLaps}</small>}
          </>
        }
      />
      <IndycarFlagBadge currentFlag={heartbeat.currentFlag} />
    </HeaderBar>
  )
})

function IndycarSessionKindLabel({ preamble }: { preamble: string }) {
  const kind = getSessionKind(preamble)
  // Without a recognised kind the title holds just the event and the track.
  if (!kind) return null
  return (
    <Typography component="span" sx={{ ...figures, fontSize: 36, fontWeight: 900 }}>
      {kind}
    </Typography>
  )
}

function IndycarFlagBadge({ currentFlag }: { currentFlag: string }) {
  const colors = useCustomColors<IndycarFlag>(FLAG_COLORS, FLAG_BY_CUSTOMIZATION)
  // The flag arrives as a plain string. One that the enumeration doesn't know is shown as
  // unflagged, where a direct lookup would give an undefined label and colour.
  const flag =
    Object.values(IndycarFlag).find((one) => one === currentFlag) ?? IndycarFlag.UNFLAGGED
  return <FlagBadge label={FLAG_LABELS[flag]} color={colors[flag]} />
}
