import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import FormControlLabel from '@mui/material/FormControlLabel'
import Link from '@mui/material/Link'
import Switch from '@mui/material/Switch'
import Typography from '@mui/material/Typography'
import { ColorTheme } from '../../shared/config/enumerations.ts'
import { displayHeading } from '../main_window/kit/theme.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import type { SettingsRequest } from '../main_window/kit/useSettingsDialog.ts'
import { getRoutes } from '../main_window/routing/routes.ts'

interface SettingsDialogProps {
  open: boolean
  request: SettingsRequest
  onClose: () => void
}

/** Holds the place of the full settings: one setting, and every route as a link to a new window. */
export function SettingsDialog({ open, onClose }: SettingsDialogProps) {
  const { config, updateConfig } = useConfig()

  return (
    <Dialog open={open} onClose={onClose} maxWidth="md" fullWidth>
      <DialogTitle variant="h4" sx={displayHeading}>
        Settings
      </DialogTitle>
      <DialogContent dividers>
        <FormControlLabel
          label="Dark theme"
          control={<Switch />}
          checked={config.colorTheme === ColorTheme.DARK}
          onChange={(_event, isDark) =>
            updateConfig({ colorTheme: isDark ? ColorTheme.DARK : ColorTheme.LIGHT })
          }
        />
        <Typography color="textSecondary" sx={{ my: 2 }}>
          The other settings have no controls yet. These links open each screen in a new window:
        </Typography>
        <Box sx={{ columnWidth: 250 }}>
          {getRoutes(config).map(([path]) => (
            <Link
              key={path}
              href={`#${path.replaceAll(/:\w+|\*/g, '1')}`}
              target="_blank"
              underline="hover"
              sx={{ display: 'block', py: 0.25 }}
            >
              {path}
            </Link>
          ))}
        </Box>
      </DialogContent>
      <DialogActions>
        <Button onClick={onClose}>Close</Button>
      </DialogActions>
    </Dialog>
  )
}
