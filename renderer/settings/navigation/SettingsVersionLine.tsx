/*
 * Shows the app version, update channel and platform as a small button that copies the same
 * details when clicked. It draws nothing while there is no version to show.
 */
import ButtonBase from '@mui/material/ButtonBase'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { useAppVersion } from '../../main_window/kit/useAppVersion.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useCopy } from '../../main_window/kit/useCopy.ts'

const PLATFORM_DISPLAY_NAMES: Readonly<Record<string, string>> = {
  darwin: 'macOS',
  win32: 'Windows',
  linux: 'Linux',
}

const VersionButton = styled(ButtonBase)(({ theme: { palette, shape, spacing, typography } }) => ({
  ...typography.caption,
  padding: spacing(0.5, 1.5),
  borderRadius: shape.borderRadius,
  textAlign: 'left',
  color: palette.text.secondary,
  '&.Mui-focusVisible': { outlineColor: palette.primary.main },
}))

export function SettingsVersionLine() {
  const { data: version } = useAppVersion()
  const { updateChannel } = useConfig().config
  const copy = useCopy()
  // Must stay below the hooks, since React needs them called in the same order on every render.
  if (!version) return null

  const { platform, arch } = window.f1rv
  // A platform with no display name is shown by its raw id. Version 1.2.3 on beta, darwin and
  // arm64 gives "1.2.3 · beta · macOS arm64". The button puts a "v" in front, while the copied
  // text starts with the app's name instead.
  const build = `${version} · ${updateChannel} · ${PLATFORM_DISPLAY_NAMES[platform] ?? platform} ${arch}`
  return (
    <Tooltip title="Copy version" placement="top-start" describeChild disableInteractive>
      <VersionButton onClick={() => copy(`Ravelton ${build}`, 'Version copied')}>
        v{build}
      </VersionButton>
    </Tooltip>
  )
}
