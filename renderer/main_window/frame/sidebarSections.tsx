/*
 * Describes the contents of the sidebar as data: sections in the order of display, each with its
 * entries and, where needed, a test against the config. The sidebar filters the sections and
 * passes the fields of each entry on to a list item, so adding a destination means adding an entry
 * here. The list is built once, when the module loads; only the isShown functions see the current
 * settings.
 */
import Bookmark from '@mui/icons-material/BookmarkBorder'
import Calendar from '@mui/icons-material/CalendarMonthOutlined'
import Dashboard from '@mui/icons-material/DashboardOutlined'
import Documents from '@mui/icons-material/DescriptionOutlined'
import Flag from '@mui/icons-material/FlagOutlined'
import Home from '@mui/icons-material/HomeOutlined'
import Archive from '@mui/icons-material/Inventory2Outlined'
import Web from '@mui/icons-material/Language'
import Show from '@mui/icons-material/LiveTvOutlined'
import TrackMap from '@mui/icons-material/MapOutlined'
import Film from '@mui/icons-material/MovieOutlined'
import OpenInNew from '@mui/icons-material/OpenInNew'
import Play from '@mui/icons-material/PlayCircleOutlined'
import Timer from '@mui/icons-material/TimerOutlined'
import Camera from '@mui/icons-material/VideocamOutlined'
import type { Config } from '../../../shared/config/config.ts'
import {
  PAGE_ARCHIVE,
  PAGE_DOCUMENTARIES,
  PAGE_HOMEPAGE,
  PAGE_SEASON_2025,
  PAGE_SEASON_2026,
  PAGE_SHOWS,
} from '../../../shared/f1tv/pageIds.ts'
import { services } from '../../../shared/services.ts'
import type { NavListItemProps } from './NavListItem.tsx'

interface SidebarSection {
  /**
   * Also the section's React key, so headings must differ, and no more than one section can go
   * without. Labels are keys within their section only, which is why Home can occur in several.
   */
  readonly heading?: string
  /**
   * Has an effect only together with a heading, since the warning is drawn inside it.
   */
  readonly hasSpoilers?: boolean
  /**
   * Left out for sections that are shown whatever the settings are.
   */
  readonly isShown?: (config: Config) => boolean
  readonly entries: readonly NavListItemProps[]
}

/**
 * Spread into an entry, this joins the new-window target to the icon that announces it, so that
 * the two can't come apart.
 */
const inNewWindow = { target: '_blank', endIcon: <OpenInNew /> }
const timingWindow = { startIcon: <Timer />, ...inNewWindow }

export const SIDEBAR_SECTIONS: readonly SidebarSection[] = [
  { entries: [{ label: 'Dashboard', to: '/home', startIcon: <Dashboard /> }] },
  {
    heading: 'F1 TV',
    entries: [
      { label: 'Home', to: `/page/${PAGE_HOMEPAGE}`, startIcon: <Home /> },
      { label: '2026 Season', to: `/page/${PAGE_SEASON_2026}`, startIcon: <Flag /> },
      { label: '2025 Season', to: `/page/${PAGE_SEASON_2025}`, startIcon: <Calendar /> },
      { label: 'Archive', to: `/page/${PAGE_ARCHIVE}`, startIcon: <Archive /> },
      { label: 'Documentaries', to: `/page/${PAGE_DOCUMENTARIES}`, startIcon: <Film /> },
      { label: 'Shows', to: `/page/${PAGE_SHOWS}`, startIcon: <Show /> },
      { label: 'My List', to: '/f1tv/my_list', startIcon: <Bookmark /> },
    ],
  },
  {
    heading: 'Formula1.com',
    hasSpoilers: true,
    entries: [
      { label: 'Videos', to: '/f1/videos', startIcon: <Play /> },
      { label: 'FIA Documents', to: '/fia/documents', startIcon: <Documents /> },
    ],
  },
  {
    heading: 'IndyCar',
    // The same setting gates the series switcher, but there the entry stays visible and disabled,
    // while here the whole section goes.
    isShown: (config) => config.experimentalIndycarEnabled,
    entries: [
      { label: 'Home', to: '/indycar', end: true, startIcon: <Home /> },
      { label: 'Onboards', to: '/indycar/onboards', startIcon: <Camera /> },
      { label: 'IndyCar Live Timing', to: '/indycar/live-timing', ...timingWindow },
    ],
  },
  {
    heading: 'NASCAR',
    isShown: (config) => config.experimentalNascarEnabled,
    entries: [{ label: 'NASCAR Live Timing', to: '/nascar/live-timing', ...timingWindow }],
  },
  {
    heading: 'FIAWEC+',
    isShown: (config) => config.experimentalWECEnabled,
    entries: [
      { label: 'Home', to: '/fiawec/plus', startIcon: <Home /> },
      { label: 'Live Timing', to: '/fiawec/live-timing', ...timingWindow },
      {
        label: 'Official Timing (web)',
        href: services.fiawecOfficialTiming,
        startIcon: <Web />,
        ...inNewWindow,
      },
    ],
  },
  {
    heading: 'Development tools',
    // The NASCAR timing entry is repeated below so that it can be reached in development even
    // while experimentalNascarEnabled is off. With both on, it appears in two sections, which
    // causes no clash of keys.
    isShown: (config) => config.environment === 'development',
    entries: [
      {
        label: 'Map editor',
        to: '/live-timing/map-editor',
        startIcon: <TrackMap />,
        ...inNewWindow,
      },
      { label: 'NASCAR live timing', to: '/nascar/live-timing', ...timingWindow },
      {
        label: 'Test live stream',
        // The router takes a plain "//" in a path for one slash.
        to: `/play/${encodeURIComponent(services.dashTestStream)}`,
        startIcon: <Play />,
        ...inNewWindow,
      },
    ],
  },
]
