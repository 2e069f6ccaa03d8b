/*
 * Draws a session's channels as a two-column grid of buttons in their team colours. The parent
 * owns both the order of the channels and the selection; a press only reports the channel's id,
 * and the new selection comes back through the props.
 */
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import type { F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import { getStreamTitle } from '../../../shared/f1tv/titles.ts'
import { useContrastText } from '../../components/timing/customColors.ts'
import { resolveTeamColor } from '../../components/timing/teamColor.ts'
import { useReadableColor } from '../../main_window/kit/contrast.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

interface ChannelListProps {
  streams: readonly F1TVAdditionalStream[]
  /**
   * Compared with the streams' ids as text, so it must be in the form that String gives them.
   */
  selectedId: string
  onSelect: (channelId: string) => void
}

export function ChannelList({ streams, selectedId, onSelect }: ChannelListProps) {
  const { colorCustomizations } = useConfig().config
  const makeReadable = useReadableColor()
  const getContrastText = useContrastText()

  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: '1fr 1fr',
        gap: 0.25,
        '& button': { py: 0, lineHeight: 1.3, textTransform: 'none' },
      }}
    >
      {streams.map((stream) => {
        const { channelId, teamName, hex } = stream
        const isSelected = String(channelId) === selectedId
        // The same colour serves two ways. The selected button is filled with it and its text is
        // chosen to contrast with the fill; the others use it for the border, and a readable
        // variant of it for text that stands on the page's own background.
        const color = resolveTeamColor({ teamName, liveTimingColor: hex, colorCustomizations })
        return (
          <Button
            key={channelId}
            size="small"
            variant={isSelected ? 'contained' : 'outlined'}
            aria-pressed={isSelected}
            onClick={() => onSelect(String(channelId))}
            style={
              isSelected
                ? { backgroundColor: color, color: getContrastText(color) }
                : { borderColor: color, color: makeReadable(color) }
            }
          >
            {getStreamTitle(stream)}
          </Button>
        )
      })}
    </Box>
  )
}
