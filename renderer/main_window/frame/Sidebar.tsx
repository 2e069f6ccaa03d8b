/*
 * Draws the fixed column of navigation at the left edge of the window: the sections that the
 * settings allow in a scrolling middle part, and below it the community links, donation,
 * troubleshooting and settings, which stay in view. The sections come as plain data and are
 * filtered on each render, so a changed setting shows or hides one at once. The donation dialog's
 * state is kept here, while that of the settings dialog comes from a shared hook.
 */
import Favorite from '@mui/icons-material/FavoriteBorder'
import Help from '@mui/icons-material/HelpOutlineOutlined'
import Settings from '@mui/icons-material/SettingsOutlined'
import WarningAmber from '@mui/icons-material/WarningAmber'
import Box from '@mui/material/Box'
import Divider from '@mui/material/Divider'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import { alpha, styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { useNavigate } from 'react-router'
import { DonateDialog } from '../../components/community/DonateDialog.tsx'
import { SocialIconLinks } from '../../components/community/SocialIconLinks.tsx'
import { useConfig } from '../kit/useConfig.tsx'
import { useSettingsDialog } from '../kit/useSettingsDialog.ts'
import { NavbarSpacer } from './Navbar.tsx'
import { NavListItem } from './NavListItem.tsx'
import { SIDEBAR_SECTIONS } from './sidebarSections.tsx'

export const SIDEBAR_WIDTH_PX = 240

/**
 * Fixed positioning takes the column out of the flow, so a layout beside it has to keep
 * SIDEBAR_WIDTH_PX free. It lies one layer below the app bar, which therefore covers its top where
 * the two overlap.
 */
const Drawer = styled('nav')(({ theme }) => ({
  position: 'fixed',
  inset: '0 auto 0 0',
  zIndex: theme.zIndex.appBar - 1,
  display: 'flex',
  flexDirection: 'column',
  width: SIDEBAR_WIDTH_PX,
  paddingBottom: theme.spacing(0.5),
  backgroundColor: theme.palette.background.paper,
  borderRight: `1px solid ${theme.palette.divider}`,
}))

const Heading = styled('div')(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  gap: theme.spacing(0.5),
  height: 24,
  margin: theme.spacing(1.5, 2.5, 0.25),
  color: theme.palette.text.secondary,
  fontSize: 12,
  fontWeight: 600,
}))

/**
 * With hideNavbar, the spacer at the top is left out too, since there is then no bar for the
 * entries to clear.
 */
export function Sidebar({ hideNavbar = false }) {
  const { config } = useConfig()
  const navigate = useNavigate()
  const settings = useSettingsDialog()
  const [isDonateOpen, setIsDonateOpen] = useState(false)
  // The shortcut works only while the sidebar is mounted; a page without one doesn't get it from
  // here.
  useHotkeys('shift+t', () => void navigate('/troubleshooting'))

  // A section without isShown yields undefined and is kept. The ?? operator replaces only null and
  // undefined, so a false from isShown still removes the section.
  const sections = SIDEBAR_SECTIONS.filter(({ isShown }) => isShown?.(config) ?? true)
  return (
    <Drawer>
      {!hideNavbar && <NavbarSpacer />}
      <Box sx={{ flexGrow: 1, py: 1, overflowY: 'auto' }}>
        {sections.map(({ heading, hasSpoilers, entries }) => (
          <section key={heading ?? ''} aria-label={heading}>
            {heading && (
              <Heading>
                {heading} {hasSpoilers && <SpoilerWarning />}
              </Heading>
            )}
            {entries.map((entry) => (
              <NavListItem key={entry.label} {...entry} />
            ))}
          </section>
        ))}
      </Box>

      <Divider />
      <Heading sx={{ mt: 0.5, mb: 0, flex: 'none' }}>Get involved:</Heading>
      <Stack direction="row" sx={{ justifyContent: 'space-between', px: 1.5, pb: 0.5 }}>
        <SocialIconLinks accounts={['twitter', 'discord', 'instagram', 'youtube', 'website']} />
      </Stack>
      <NavListItem
        label="Donate"
        startIcon={<Favorite />}
        onClick={() => setIsDonateOpen(true)}
        sx={{ bgcolor: ({ palette }) => alpha(palette.success.main, 0.15) }}
      />
      <NavListItem label="Troubleshooting" to="/troubleshooting" startIcon={<Help />} />
      <Divider sx={{ my: 0.5 }} />
      <NavListItem
        label="Settings"
        startIcon={<Settings />}
        selected={settings.open}
        onClick={() => settings.openSettings()}
      />
      <DonateDialog open={isDonateOpen} onClose={() => setIsDonateOpen(false)} />
    </Drawer>
  )
}

/**
 * Clicking the icon stores the choice in the config, so the warning is gone for good and not just
 * until the next render. Nothing in the sidebar brings it back.
 */
function SpoilerWarning() {
  const { config, updateConfig } = useConfig()
  if (config.hideF1WebsiteSpoilerWarning) return null
  return (
    <Tooltip title="Often contains spoilers! (click to hide this warning)">
      <IconButton
        size="small"
        color="warning"
        onClick={() => updateConfig({ hideF1WebsiteSpoilerWarning: true })}
      >
        <WarningAmber sx={{ fontSize: 16 }} />
      </IconButton>
    </Tooltip>
  )
}
