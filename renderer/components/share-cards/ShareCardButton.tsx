/*
 * Shows a camera button that copies a share card as an image, and a spinner in its place while
 * that runs. The sharing hook does the copying and reports the outcome, while the busy hook
 * supplies the flag that swaps the icon and holds back further clicks.
 */
import PhotoCameraOutlined from '@mui/icons-material/PhotoCameraOutlined'
import CircularProgress from '@mui/material/CircularProgress'
import IconButton from '@mui/material/IconButton'
import type { SxProps } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import type { ShareCardSpec } from '../../../shared/ipc/screenshot.ts'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import { useShareCard } from './useShareCard.ts'

interface ShareCardButtonProps {
  readonly spec: ShareCardSpec
  readonly title: string
  /** The value of the usage event, which says what kind of thing was shared. */
  readonly analytics: string
  readonly sx?: SxProps
}

export function ShareCardButton({ spec, title, analytics, sx }: ShareCardButtonProps) {
  const share = useShareCard(spec, analytics)
  const [isCopying, run] = useBusy()
  return (
    <Tooltip title={title}>
      <IconButton
        size="small"
        // Disabled, the button would lose the keyboard's focus.
        aria-busy={isCopying}
        sx={sx}
        onClick={(event) => {
          // Keeps the click from also reaching handlers on the elements around the button.
          event.stopPropagation()
          // The button stays enabled while it copies, so this check is what stops a second copy.
          // Failed captures are already handled inside share.
          if (!isCopying) void run(share, console.error)
        }}
      >
        {isCopying ? (
          <CircularProgress color="inherit" size={20} />
        ) : (
          <PhotoCameraOutlined fontSize="small" />
        )}
      </IconButton>
    </Tooltip>
  )
}
