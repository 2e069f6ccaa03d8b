/*
 * Renders the bar above the settings content, with a title, an optional subtitle and warning,
 * actions and the close button. SettingsBody fills it either for a section or for search results,
 * and passes ResetSectionButton as the action for a section. That button works out the changed
 * keys from the config at each render, so it comes and goes as settings change.
 */
import Close from '@mui/icons-material/Close'
import RestartAlt from '@mui/icons-material/RestartAlt'
import Alert from '@mui/material/Alert'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { displayHeading } from '../main_window/kit/theme.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { changedConfigKeys, useSettingsDefaults } from './engine/defaults.tsx'
import type { SettingsSection } from './engine/nodes.ts'
import { RESET_PRESERVED_KEYS, useResetSettings } from './engine/reset.tsx'

interface SettingsHeaderProps {
  title: string
  subtitle?: string
  warning?: string
  actions?: ReactNode
  onClose: () => void
}

/** The settings also open in a player's window, where a full header would leave no room for rows. */
const LOW_WINDOW = '@media (height < 320px)'

/**
 * In a low window the padding, the minimum height and the subtitle go, and the title shrinks.
 */
const HEADER_STYLE = {
  px: { xs: 2, sm: 3 },
  py: 1.5,
  borderBottom: 1,
  borderColor: 'divider',
  [LOW_WINDOW]: { py: 0 },
}

export function SettingsHeader({
  title,
  subtitle,
  warning,
  actions,
  onClose,
}: SettingsHeaderProps) {
  return (
    <Box component="header" sx={HEADER_STYLE}>
      <Box
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: 1,
          minHeight: 50,
          [LOW_WINDOW]: { minHeight: 0 },
        }}
      >
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography
            id="settings-dialog-title"
            variant="h3"
            component="h1"
            noWrap
            sx={{ ...displayHeading, [LOW_WINDOW]: { fontSize: 16 } }}
          >
            {title}
          </Typography>
          <Typography
            color="textSecondary"
            aria-live="polite"
            noWrap
            sx={{ [LOW_WINDOW]: { display: 'none' } }}
          >
            {subtitle}
          </Typography>
        </Box>
        {actions}
        <Tooltip title="Close" disableInteractive>
          <IconButton aria-label="Close settings" edge="end" onClick={onClose}>
            <Close />
          </IconButton>
        </Tooltip>
      </Box>
      {warning && (
        <Alert severity="warning" variant="outlined" sx={{ mt: 1, py: 0 }}>
          {warning}
        </Alert>
      )}
    </Box>
  )
}

/** Shown only while the section has something to reset. */
export function ResetSectionButton({ section }: { section: SettingsSection }) {
  // The keys left are those that differ from their defaults, minus the preserved ones. A section
  // whose single change is a preserved key therefore shows no button, although its row can still
  // be reset.
  const { config } = useConfig()
  const reset = useResetSettings()
  const keys = changedConfigKeys(section.settings, config, useSettingsDefaults()).filter(
    (key) => !RESET_PRESERVED_KEYS.has(key),
  )
  // Has to stay below the hooks, including the one called in the arguments above, since React
  // needs the same hooks on each render.
  if (keys.length === 0) return null

  // The tooltip tells what a click will do, and the message is handed to the reset for afterwards.
  // For two keys the message reads “2 settings are back to their defaults”.
  const [tooltip, message] =
    keys.length === 1
      ? ['Put the setting you changed here back to its default', '1 setting is back to its default']
      : [
          `Put the ${keys.length} settings you changed here back to their defaults`,
          `${keys.length} settings are back to their defaults`,
        ]
  return (
    <Tooltip title={tooltip} describeChild disableInteractive>
      <Button
        size="small"
        startIcon={<RestartAlt />}
        sx={{ flex: 'none' }}
        onClick={() => void reset(keys, message)}
      >
        Reset section
      </Button>
    </Tooltip>
  )
}
