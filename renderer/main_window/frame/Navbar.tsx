/*
 * Draws the bar that stays at the top of the window, with navigation on the left, the search box
 * in the middle and the account menu on the right. Being fixed, the bar takes no room in the page,
 * so `Navbar` also renders a spacer of the same height and a global style for scrolling.
 */
import ArrowBack from '@mui/icons-material/ArrowBack'
import ButtonBase from '@mui/material/ButtonBase'
import GlobalStyles from '@mui/material/GlobalStyles'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import { alpha, lighten, styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { Link, useLocation, useNavigate } from 'react-router'
import { CAPTURE_ACTIVE_CLASS } from '../../../shared/capture.ts'
import { AppLogo } from '../kit/AppLogo.tsx'
import { AccountMenu } from './AccountMenu.tsx'
import { SearchBox } from './SearchBox.tsx'
import { SeriesSwitcher } from './SeriesSwitcher.tsx'

/**
 * Bar, spacer and scroll margin share this value and have to agree.
 */
const NAVBAR_HEIGHT_PX = 64

/**
 * An element scrolled into view, for example by keyboard focus, stops 64 px below the window's top
 * instead of under the bar.
 */
const KEEP_FOCUS_BELOW_BAR = { 'main *': { scrollMarginTop: NAVBAR_HEIGHT_PX } }

/** Keeps the place that the fixed bar covers. */
export const NavbarSpacer = styled('div')({ flex: 'none', height: NAVBAR_HEIGHT_PX })

/**
 * Three equal columns keep the search box centred, however wide its neighbours are. During a
 * capture the ancestor's class hides the bar.
 */
const Bar = styled('header')(({ theme }) => ({
  position: 'fixed',
  inset: '0 0 auto',
  zIndex: theme.zIndex.appBar,
  display: 'grid',
  gridTemplateColumns: '1fr 1fr 1fr',
  alignItems: 'center',
  height: NAVBAR_HEIGHT_PX,
  padding: theme.spacing(0, 1),
  backgroundColor: alpha(lighten(theme.palette.background.paper, 0.05), 0.9),
  backdropFilter: 'blur(10px) saturate(180%)',
  borderBottom: `1px solid ${theme.palette.divider}`,
  [`.${CAPTURE_ACTIVE_CLASS} &`]: { display: 'none' },
}))

export function Navbar() {
  const { pathname } = useLocation()
  const navigate = useNavigate()

  return (
    <>
      <Bar>
        <Stack direction="row" sx={{ alignItems: 'center' }}>
          {pathname !== '/home' && (
            <IconButton aria-label="Go back" onClick={() => navigate(-1)}>
              <ArrowBack />
            </IconButton>
          )}
          <Tooltip title="Go to homepage">
            <ButtonBase component={Link} to="/home" sx={{ p: 0.5, borderRadius: 3 }}>
              <AppLogo size={40} />
            </ButtonBase>
          </Tooltip>
          <SeriesSwitcher />
        </Stack>
        <SearchBox />
        <AccountMenu />
      </Bar>
      <NavbarSpacer />
      <GlobalStyles styles={KEEP_FOCUS_BELOW_BAR} />
    </>
  )
}
