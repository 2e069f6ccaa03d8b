/*
 * Shows the racing series the user is in as a button, which opens a menu of links to the home of
 * each series. The current series is worked out from the address on every render, so there is no
 * stored choice that could drift from the route. The settings decide which entries can be
 * followed: a series that is switched off stays in the menu, disabled and marked as coming soon.
 */
import ArrowDropDown from '@mui/icons-material/ArrowDropDown'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import Tooltip from '@mui/material/Tooltip'
import { Link, matchPath, useLocation } from 'react-router'
import { PAGE_HOMEPAGE } from '../../../shared/f1tv/pageIds.ts'
import { SeriesName, type ServedSeries } from '../../components/series/SeriesName.tsx'
import { DISPLAY_FONT } from '../kit/theme.ts'
import { useConfig } from '../kit/useConfig.tsx'
import { useMenu } from '../kit/useMenu.ts'

/**
 * F1 has neither routes nor a gate: it is the fallback for addresses that no other series claims,
 * and its entry can't be disabled. The const assertion keeps each gate a literal key, so that it
 * can index the config.
 */
const SERIES = [
  { name: 'F1', home: `/page/${PAGE_HOMEPAGE}` },
  { name: 'IndyCar', home: '/indycar', routes: '/indycar/*', gate: 'experimentalIndycarEnabled' },
  { name: 'NASCAR', home: '/nascar', routes: '/nascar/*', gate: 'experimentalNascarEnabled' },
  { name: 'WEC', home: '/fiawec/plus', routes: '/fiawec/*', gate: 'experimentalWECEnabled' },
] as const

export function SeriesSwitcher() {
  const { config } = useConfig()
  const { pathname } = useLocation()
  const { buttonProps, menuProps } = useMenu()
  const current = SERIES.find((series) => 'routes' in series && matchPath(series.routes, pathname))

  return (
    <>
      <Tooltip describeChild title="Switch racing series">
        <Button {...buttonProps} color="inherit" sx={{ pr: 0, textTransform: 'none' }}>
          <Wordmark series={current?.name ?? 'F1'} />
          <ArrowDropDown />
        </Button>
      </Tooltip>
      <Menu {...menuProps}>
        {SERIES.map((series) => {
          const isComingSoon = 'gate' in series && !config[series.gate]
          return (
            <MenuItem key={series.name} component={Link} to={series.home} disabled={isComingSoon}>
              <Wordmark series={series.name} suffix={isComingSoon ? ' (coming soon™)' : ''} />
            </MenuItem>
          )
        })}
      </Menu>
    </>
  )
}

function Wordmark({ series, suffix }: { series: ServedSeries; suffix?: string }) {
  return (
    <Box component="span" sx={{ font: `500 17px ${DISPLAY_FONT}`, whiteSpace: 'nowrap' }}>
      <Box component="span" sx={{ fontWeight: 800 }}>
        Ravelton
      </Box>{' '}
      for <SeriesName series={series} />
      {suffix}
    </Box>
  )
}
