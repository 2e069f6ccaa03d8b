import PhotoCameraOutlined from '@mui/icons-material/PhotoCameraOutlined'
import IconButton from '@mui/material/IconButton'
import type { SxProps } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import type { ShareCardSpec } from '../../../shared/ipc/screenshot.ts'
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
  return (
    <Tooltip title={title}>
      <IconButton
        size="small"
        sx={sx}
        onClick={(event) => {
          event.stopPropagation()
          void share()
        }}
      >
        <PhotoCameraOutlined fontSize="small" />
      </IconButton>
    </Tooltip>
  )
}
