/*
 * Heads a session's page with the meeting's flag and the title on one side and the switch for
 * playing livestreams from the start on the other. The content comes in as a prop, while the
 * warning beside the switch and the development label depend on the config. The component keeps no
 * state of its own.
 */
import WarningAmber from '@mui/icons-material/WarningAmber'
import FormControlLabel from '@mui/material/FormControlLabel'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { getContentDetailContainerTitle } from '../../../shared/f1tv/titles.ts'
import { PlayFromStartSwitch } from '../../components/content/PlayFromStartSwitch.tsx'
import { Label } from '../../main_window/kit/Label.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { MeetingFlag } from '../meeting/meetingHeaders.tsx'

export function StreamListHeader({ content }: { content: F1TVContentContainer }) {
  const { config } = useConfig()
  // Content without metadata leaves both values undefined, and the title is still worked out from
  // the content itself. In development the label is green only for 'FER', so a missing type shows
  // in the error colour.
  const { videoType, emfAttributes } = content.metadata ?? {}

  // `minWidth: 0` on the inner row lets it become narrower than its text, which `noWrap` needs in
  // order to cut a long title. `flexGrow` gives that row the spare width and so pushes the switch
  // to the far side.
  return (
    // In a narrow window the switch goes below, before the title is cut.
    <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', columnGap: 2, mt: 0.5 }}>
      <Stack direction="row" sx={{ flexGrow: 1, alignItems: 'center', gap: 2, minWidth: 0 }}>
        <MeetingFlag event={emfAttributes} />
        <Typography variant="h2" component="h1" noWrap sx={displayHeading}>
          {getContentDetailContainerTitle(content)}
        </Typography>
        {config.environment === 'development' && (
          <Label color={videoType === 'FER' ? 'success' : 'error'}>{videoType}</Label>
        )}
      </Stack>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 0.5 }}>
        {config.playFromStart && (
          <Tooltip title="When enabled, live sync, target latency, live timing and other features will be unavailable or won't work as expected">
            <IconButton color="warning" size="small">
              <WarningAmber />
            </IconButton>
          </Tooltip>
        )}
        <FormControlLabel
          label="Play livestreams from start"
          labelPlacement="start"
          control={<PlayFromStartSwitch />}
          sx={{ m: 0 }}
        />
      </Stack>
    </Stack>
  )
}
