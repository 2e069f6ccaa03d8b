/*
 * Draws one feed of a session as a selectable line that leads to its player. On-board streams are
 * marked with team and driver, other feeds with an icon chosen by title. The player's address is
 * built from the stream, the content id and the config, so a changed setting changes where the
 * line leads. Selection stays with the parent and only passes through.
 */
import Leaderboard from '@mui/icons-material/Leaderboard'
import LiveTv from '@mui/icons-material/LiveTv'
import Public from '@mui/icons-material/Public'
import Route from '@mui/icons-material/Route'
import Box from '@mui/material/Box'
import Tooltip from '@mui/material/Tooltip'
import type { ContentId, F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { getStreamSubtitle, getStreamTitle } from '../../../shared/f1tv/titles.ts'
import { getF1TVPlayerUrl } from '../../../shared/players/playerRoute.ts'
import { teamNameToRacingTeam } from '../../../shared/teams.ts'
import { withOtherEngine } from '../../components/content/links.ts'
import { TeamLogo } from '../../components/teams/TeamLogo.tsx'
import { DriverPositionTag } from '../../components/timing/DriverPositionTag.tsx'
import { Label } from '../../main_window/kit/Label.tsx'
import { openInNewWindow } from '../../main_window/kit/openInNewWindow.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { LineText, Tile } from '../lines.tsx'
import { type Selectable, SelectableLine } from './SelectableLine.tsx'

interface StreamListItemProps extends Selectable {
  stream: F1TVAdditionalStream
  contentId: ContentId
  /** Whether the stream already plays in a window. */
  opened: boolean
}

/**
 * Matched against the stream's raw title, so spelling and case must be exact. A title that isn't
 * here gets an empty tile in place of an icon.
 */
const feedIcons = new Map([
  ['INTERNATIONAL', Public],
  ['F1 LIVE', LiveTv],
  ['PIT LANE', LiveTv],
  ['TRACKER', Route],
  ['DATA', Leaderboard],
])

/**
 * `selectable` carries `selected` and `onChange` on to `SelectableLine` untouched.
 */
export function StreamListItem({ stream, contentId, opened, ...selectable }: StreamListItemProps) {
  const { config } = useConfig()
  // Used twice: as the visible title and as the checkbox's name for screen readers.
  const name = getStreamTitle(stream)
  const Icon = feedIcons.get(stream.title)

  // The context menu handler opens the same stream with the config that `withOtherEngine` returns,
  // while a normal click follows `route` with the user's own config.
  return (
    <SelectableLine
      name={name}
      route={getF1TVPlayerUrl(stream, contentId, config)}
      onContextMenu={() =>
        openInNewWindow(getF1TVPlayerUrl(stream, contentId, withOtherEngine(config)))
      }
      {...selectable}
    >
      {stream.type === AdditionalStreamType.Obc ? (
        <DriverMarks stream={stream} />
      ) : (
        <Tile>{Icon && <Icon fontSize="small" />}</Tile>
      )}
      <LineText title={name}>{getStreamSubtitle(stream)}</LineText>
      {opened && (
        <Tooltip title="This stream is already open in a window" describeChild>
          <Label color="success" size="small">
            Open
          </Label>
        </Tooltip>
      )}
    </SelectableLine>
  )
}

/**
 * `teamName` defaults to '' because the team lookup and the tag are both given a string, even when
 * the stream names no team.
 */
function DriverMarks({
  stream: { title, racingNumber, teamName = '', hex },
}: {
  stream: F1TVAdditionalStream
}) {
  // The stream's title goes in as `tla` and its racing number as `line`. `flex: 'none'` keeps the
  // logo from being squeezed in a narrow row, and the minimum width lets the texts after tags of
  // different lengths start at the same place.
  return (
    <>
      <TeamLogo
        team={teamNameToRacingTeam[teamName]}
        width={36}
        height={36}
        style={{ flex: 'none' }}
      />
      <Box sx={{ minWidth: 100 }}>
        <DriverPositionTag line={racingNumber} tla={title} teamColor={hex} teamName={teamName} />
      </Box>
    </>
  )
}
