/*
 * Switches that show a configuration value and write it back when toggled. Neither keeps state of
 * its own: the position follows the configuration, so it changes once the written value comes back
 * through `useConfig`.
 */
import DarkMode from '@mui/icons-material/DarkMode'
import LightMode from '@mui/icons-material/LightMode'
import Box from '@mui/material/Box'
import Switch from '@mui/material/Switch'
import { ColorTheme } from '../../../shared/config/enumerations.ts'
import { useFieldLabel } from '../../main_window/kit/fields.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

export function ColorThemeSwitch() {
  const { config, updateConfig } = useConfig()
  // Any theme other than `LIGHT` shows as off, on the side of the dark icon.
  return (
    <Box sx={{ display: 'flex', alignItems: 'center' }}>
      <DarkMode fontSize="small" color="action" />
      <Switch
        slotProps={{ input: useFieldLabel() }}
        checked={config.colorTheme === ColorTheme.LIGHT}
        onChange={(_event, isLight) =>
          updateConfig({ colorTheme: isLight ? ColorTheme.LIGHT : ColorTheme.DARK })
        }
      />
      <LightMode fontSize="small" color="action" />
    </Box>
  )
}

/** A window's transparency is fixed when it opens, so the open maps are opened again. */
export function TrackMapTransparencySwitch() {
  const { config, updateConfig } = useConfig()

  async function change(telemetryTrackMapTransparent: boolean): Promise<void> {
    // The write has to finish first, because the windows opened by the next call should find the
    // new value. If it fails, no window is opened again.
    await updateConfig({ telemetryTrackMapTransparent })
    await window.f1rv.setupManager.reopenWindowsOfType('f1.live-timing.track-map', {})
  }

  return (
    <Switch
      slotProps={{ input: useFieldLabel() }}
      checked={config.telemetryTrackMapTransparent}
      onChange={(_event, isOn) => void change(isOn)}
    />
  )
}
