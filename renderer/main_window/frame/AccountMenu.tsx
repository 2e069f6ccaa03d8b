/*
 * Shows the account button of the bar and the menu behind it, which leads to dialogs, pages,
 * outside links and signing out. Entries that change something run a handler, which stores the new
 * config before it navigates; the others are router links or `OutsideItem` anchors. The accounts
 * dialog is rendered beside the menu rather than in it, because a closed Material UI menu unmounts
 * its children and would take the dialog along.
 */
import AccountCircle from '@mui/icons-material/AccountCircle'
import OpenInNew from '@mui/icons-material/OpenInNew'
import Divider from '@mui/material/Divider'
import IconButton from '@mui/material/IconButton'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import { Link, useNavigate } from 'react-router'
import { AccountProvider } from '../../components/accounts/accountDescriptors.ts'
import { useAccountActions } from '../../components/accounts/useAccountActions.ts'
import { useAccountsDialog } from '../../components/accounts/useAccountsDialog.tsx'
import { getSocialAccounts } from '../../components/community/socialAccounts.ts'
import { opensOutside } from '../kit/ExternalLink.tsx'
import { shortLink } from '../kit/makerLinks.ts'
import { useAppVersion } from '../kit/useAppVersion.ts'
import { useConfig } from '../kit/useConfig.tsx'
import { useMenu } from '../kit/useMenu.ts'
import { useSettingsDialog } from '../kit/useSettingsDialog.ts'

/**
 * Built once when the module loads, since it depends on neither the config nor a render.
 */
const COMMUNITY = getSocialAccounts(['discord', 'twitter', 'tiktok', 'instagram'])

/** The whole menu fits into the smallest main window. */
const COMPACT = { '&& > li, && > a': { minHeight: 30 }, '&& > hr': { my: 0.5 } }

/**
 * Label and route of entries that open in a new window, offered only in the development
 * environment. `as const` keeps each pair a tuple, so both parts keep their own type when the menu
 * takes them apart.
 */
const DEVELOPMENT_WINDOWS = [
  ['Open development test ground', '/dev'],
  ['Onboarding', '/onboarding/tutorial'],
  ['Onboarding account setup', '/onboarding/account-setup'],
] as const

export function AccountMenu() {
  const { config, updateConfig } = useConfig()
  const navigate = useNavigate()
  const accounts = useAccountActions()
  const { openSettings } = useSettingsDialog()
  const { openAccounts, accountsDialog } = useAccountsDialog()
  const { data: version } = useAppVersion()
  const { buttonProps, menuProps } = useMenu()

  // The flags are stored before the route changes, so the tutorial starts with a config that
  // already counts it as not completed.
  async function restartTutorial(): Promise<void> {
    await updateConfig({ onboardingPrecheckCompleted: false, onboardingTutorialCompleted: false })
    await navigate('/onboarding/tutorial')
  }

  async function signOut(): Promise<void> {
    // Providers are signed out one after another. If one of them rejects, the loop ends there, and
    // neither the setup flag nor the route changes.
    for (const provider of Object.values(AccountProvider)) await accounts.signOut(provider)
    // Has to be stored before the window goes to `/`, so that whatever opens there already sees
    // the account setup as open.
    await updateConfig({ accountSetupCompleted: false })
    await navigate('/')
  }

  // Material UI's Menu doesn't accept a fragment as a child, so the development entries come as an
  // array, which is why they carry keys.
  return (
    <>
      <IconButton {...buttonProps} aria-label="Account" size="large" sx={{ justifySelf: 'end' }}>
        <AccountCircle />
      </IconButton>
      <Menu {...menuProps} slotProps={{ list: { dense: true, sx: COMPACT } }}>
        <MenuItem onClick={() => openAccounts()}>Manage accounts…</MenuItem>
        <MenuItem onClick={() => openSettings()}>Settings</MenuItem>
        <Divider />
        <MenuItem component={Link} to="/troubleshooting">
          Troubleshooting
        </MenuItem>
        <MenuItem onClick={restartTutorial}>Restart tutorial</MenuItem>
        <MenuItem component={Link} to="/live-timing" target="_blank">
          Live Timing
        </MenuItem>
        <Divider />
        <OutsideItem name="Donate" href={shortLink('/donate')} />
        <Divider />
        <OutsideItem name="Documentation" href={shortLink('/docs')} />
        {COMMUNITY.map(({ name, href }) => (
          <OutsideItem key={href} name={name} href={href} />
        ))}
        <Divider />
        <MenuItem onClick={signOut} sx={{ color: 'error.main' }}>
          Sign out
        </MenuItem>
        {config.environment === 'development' && [
          <Divider key="development" />,
          ...DEVELOPMENT_WINDOWS.map(([label, route]) => (
            <MenuItem key={route} component={Link} to={route} target="_blank">
              {label}
            </MenuItem>
          )),
        ]}
        <Divider />
        <MenuItem disabled>Current version: v{version}</MenuItem>
      </Menu>
      {accountsDialog}
    </>
  )
}

/**
 * Renders an anchor instead of a list item, which is why `COMPACT` sets the height of both. The
 * automatic left margin pushes the icon to the right edge.
 */
function OutsideItem({ name, href }: { name: string; href: string }) {
  return (
    <MenuItem component="a" href={href} {...opensOutside}>
      {name} <OpenInNew color="action" sx={{ ml: 'auto', fontSize: 16 }} />
    </MenuItem>
  )
}
