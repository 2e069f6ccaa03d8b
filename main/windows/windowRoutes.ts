import { type BrowserWindow, screen } from 'electron'
import { SETUP_WINDOW_STATE_PARAMETER } from '../../shared/ipc/setupManager.ts'
import { isRecord, parseJson } from '../../shared/records.ts'
import { TIMING_PANELS } from '../../shared/timingPanels.ts'
import { globalConfig } from '../config/store.ts'
import { appIcon } from './icons.ts'
import { routeOf } from './windowAddress.ts'
import {
  defaultWebPreferences,
  liveTimingWindowDefaults,
  standardWindowDefaults,
  transparentWindowDefaults,
  type WindowOptions,
} from './windowDefaults.ts'

/** What kind of window a route of the page application gets. */
export interface WindowRouteOptions {
  readonly route: RegExp
  /** An open window whose route matches this is used instead of a new one. */
  readonly singleton?: RegExp
  readonly options: (address: string) => WindowOptions
  /** Runs on the new window before the address is loaded. */
  readonly prepare?: (created: BrowserWindow, address: string) => void
}

const defaultEntry: WindowRouteOptions = { route: /(?:)/, options: () => liveTimingWindowDefaults }

/** Longer routes come first, because a pattern also matches every route that begins with its own. */
const panelWindows = TIMING_PANELS.toSorted((a, b) => b.route.length - a.route.length).flatMap(
  ({ route, size }) => (size ? standard(new RegExp(route, 'i'), ...size) : []),
)

/** The first match wins. Patterns without "^" also serve the other series' pop-outs. */
const windowOptions: readonly WindowRouteOptions[] = [
  standard(/\/twitch\/\w/i, 1400, 640),
  // Live timing and its replay share one window.
  singleton(/^\/live-timing(?:\/replay(?:\/.*)?)?$/i),
  singleton(/^\/indycar\/live-timing$/i),
  singleton(/^\/fiawec\/live-timing$/i),
  ...panelWindows,
  {
    ...overlay(/\/live-timing\/map/i, 800, 800, () => globalConfig.telemetryTrackMapTransparent),
    // A map that is reopened without its transparency also stops floating.
    prepare: (created) =>
      created.setAlwaysOnTop(
        globalConfig.telemetryTrackMapTransparent,
        globalConfig.alwaysOnTopLevel,
      ),
  },
  {
    route: /\/admin\/sync\//i,
    options: () => ({
      ...standardWindowDefaults,
      ...screen.getPrimaryDisplay().workArea,
      frame: false,
      hasShadow: false,
      fullscreenable: true,
      acceptFirstMouse: true,
    }),
    prepare: (created) => created.setFullScreen(true),
  },
  {
    route: /\/live-timing\/telemetry-comparison/i,
    options: () => ({
      icon: appIcon,
      webPreferences: defaultWebPreferences,
      width: 1100,
      height: 1000,
    }),
  },
  overlay(/\/live-timing\/circle-of-doom/i, 900, 900, hasTransparentState),
]

export function getWindowOptions(address: string): WindowRouteOptions {
  const route = routeOf(address)
  return windowOptions.find((entry) => entry.route.test(route)) ?? defaultEntry
}

function standard(route: RegExp, width: number, height: number): WindowRouteOptions {
  return { route, options: () => ({ ...standardWindowDefaults, width, height }) }
}

function singleton(route: RegExp): WindowRouteOptions {
  return { ...defaultEntry, route, singleton: route }
}

/** A window that can lie over the video: then it is transparent and stays on top. */
function overlay(
  route: RegExp,
  width: number,
  height: number,
  isTransparent: (address: string) => boolean,
): WindowRouteOptions {
  return {
    route,
    options: (address) => ({
      ...(isTransparent(address) ? transparentWindowDefaults : standardWindowDefaults),
      width,
      height,
    }),
    prepare(created, address) {
      if (isTransparent(address)) created.setAlwaysOnTop(true, globalConfig.alwaysOnTopLevel)
    },
  }
}

function hasTransparentState(address: string): boolean {
  const state = parseJson(URL.parse(address)?.searchParams.get(SETUP_WINDOW_STATE_PARAMETER) ?? '')
  return isRecord(state) && state.transparent === true
}
