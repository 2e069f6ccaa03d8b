/*
 * Turns saved window entries back into windows, reusing open ones where it can. Each entry goes
 * through restoreSetupWindow, which builds the page address with the saved state in it, looks for
 * a matching open window and hands both to the function for that kind of window. That function
 * completes the address with a route, makes a window if none is reused, applies the saved geometry
 * and calls show, which loads or reloads only when needed. Reopening takes the same path with
 * nothing to reuse.
 */
import { BrowserWindow } from 'electron'
import type { F1TVAdditionalStream } from '../../shared/f1tv/contentModel.ts'
import {
  type ListedSetupWindow,
  SETUP_WINDOW_STATE_PARAMETER,
  type Setup,
  type SetupRestoreContext,
  type SetupWindowType,
} from '../../shared/ipc/setupManager.ts'
import { getReplayTimingRoute, LIVE_TIMING_ROUTE } from '../../shared/liveTiming/timingRoutes.ts'
import type { SyncData } from '../../shared/maker/sessionDocument.ts'
import { notNull } from '../../shared/notNull.ts'
import { getF1TVPlayerUrl } from '../../shared/players/playerRoute.ts'
import {
  findF1TVStreamForPlayer,
  findSameStream,
  type StreamIdentity,
} from '../../shared/players/streamMatching.ts'
import { PLAYER_ASPECT_RATIO } from '../../shared/players/windowGeometry.ts'
import { isDeepEqual, isRecord, parseJson } from '../../shared/records.ts'
import { globalConfig } from '../config/store.ts'
import { mainWindowUrl } from '../mainWindowHolder.ts'
import { createPlayerWindow } from '../players/playerWindow.ts'
import {
  findWindow,
  getSetupWindows,
  getWindowState,
  takeWindowsOfType,
} from '../windows/setupRegistry.ts'
import { addressOf, loadAddress } from '../windows/windowAddress.ts'
import { liveTimingWindowDefaults } from '../windows/windowDefaults.ts'
import { getWindowOptions } from '../windows/windowRoutes.ts'
import { lockAspectRatio } from '../windows/windowShape.ts'
import { liveTimingPathmap } from './liveTimingPathmap.ts'
import { setWindowState } from './windowState.ts'

/** The old window stays a moment, so that the screen isn't empty while its successor opens. */
const REOPENED_CLOSE_DELAY_MS = 100

/** Brings back a setup's windows in their saved order, without waiting for their pages to load. */
export function restoreSetup({ windows }: Setup, context: SetupRestoreContext): void {
  // All entries share this one list, and restoreSetupWindow reorders it as windows are taken.
  const existing = getSetupWindows()
  for (const entry of windows) {
    // An entry that throws, for instance because its window state is missing, is logged and costs
    // only its own window.
    try {
      restoreSetupWindow(entry, context, existing)
    } catch (error) {
      console.error('[setups] could not restore a window:', error)
    }
  }
}

/** Replaces windows by new ones, for options such as transparency that only a new window can take. */
export function reopenWindowsOfType(
  types: readonly SetupWindowType[],
  context: SetupRestoreContext,
): void {
  // The geometry is read from the old window now, and the empty list rules out reuse, so a new
  // window is made. The old one is looked up by its id after the delay, since it may be gone by
  // then.
  for (const [entry, old] of takeWindowsOfType(types)) {
    restoreSetupWindow({ ...entry, windowState: getWindowState(old) }, context, [])
    setTimeout(() => findWindow(entry.id)?.close(), REOPENED_CLOSE_DELAY_MS)
  }
}

function restoreSetupWindow(
  entry: ListedSetupWindow,
  context: SetupRestoreContext,
  existing: ListedSetupWindow[],
): BrowserWindow | undefined {
  // The main window's address is the base of each page address, so nothing can be restored before
  // it is known.
  if (!mainWindowUrl) return undefined
  const address = new URL(mainWindowUrl)
  address.searchParams.set(SETUP_WINDOW_STATE_PARAMETER, JSON.stringify(entry.state))
  // With A and B alike, the first entry takes A, which moves to the end, the second takes B, and a
  // third would take A again.
  const match = getExistingWindow(existing, entry)
  // A later entry takes this window again only if no other is like it.
  if (match) existing.push(...existing.splice(existing.indexOf(match), 1))
  const reused = match && findWindow(match.id)

  switch (entry.type) {
    case 'f1tv.player':
      return restoreF1TVPlayerWindow(entry, context, address, reused)
    case 'f1.live-timing.index':
      return restoreLiveTimingIndexWindow(entry, context, address, reused)
    case 'f1.live-timing.circle-of-doom':
      // With equal transparency the break leads to the ordinary path below, which reuses the
      // window. Otherwise the old one closes and undefined is passed on, so that a new one is
      // made.
      if (!match || isTransparent(match) === isTransparent(entry)) break
      // Transparency is fixed when a window is made.
      reused?.close()
      return restoreSimpleWindow(entry, address, undefined)
  }
  return restoreSimpleWindow(entry, address, reused)
}

function getExistingWindow(
  existing: readonly ListedSetupWindow[],
  entry: ListedSetupWindow,
): ListedSetupWindow | undefined {
  // The list dates from the start of the restore, and a window in it may have closed since, as a
  // circle does when its transparency differs.
  const alike = existing.filter((open) => open.type === entry.type && isValidBrowserWindow(open))
  // For other types the first candidate is as good as the next. A player counts only if it shows
  // the same stream.
  if (entry.type !== 'f1tv.player') return alike[0]
  return findSameStream(alike, ({ state }) => identifyStream(state), identifyStream(entry.state))
}

function restoreF1TVPlayerWindow(
  { state, windowState }: ListedSetupWindow,
  { f1tv }: SetupRestoreContext,
  address: URL,
  reused: BrowserWindow | undefined,
): BrowserWindow | undefined {
  // The saved channel may be out of date, so the stream is looked up among the current ones.
  // Without a match this returns before any window is made.
  const stream = f1tv && getF1TVStreamFromWindowState(f1tv.streams, state)
  if (!stream) return undefined
  address.hash = getF1TVPlayerUrl(stream, f1tv.contentId, globalConfig)
  if (!windowState.maintainAspectRatio) address.searchParams.set('maintainAspectRatio', 'false')

  const player = reused ?? createPlayerWindow()
  show(player, address)
  if (windowState.maintainAspectRatio) lockAspectRatio(player, PLAYER_ASPECT_RATIO)
  setWindowState(player, windowState)
  return player
}

function restoreLiveTimingIndexWindow(
  { windowState }: ListedSetupWindow,
  { f1 }: SetupRestoreContext,
  address: URL,
  reused: BrowserWindow | undefined,
): BrowserWindow | undefined {
  // Without a session context an open timing window isn't even moved. With a session that has no
  // timing, it is still put in its place, but its page is left alone.
  if (!f1) return undefined
  const route = getTimingRoute(f1.sessionInfo)
  if (!route) {
    if (reused) setWindowState(reused, windowState)
    return undefined
  }

  const target = reused ?? new BrowserWindow(liveTimingWindowDefaults)
  setWindowState(target, windowState)
  address.hash = route
  show(target, address)
  return target
}

function restoreSimpleWindow(
  { type, windowState }: ListedSetupWindow,
  address: URL,
  reused: BrowserWindow | undefined,
): BrowserWindow | undefined {
  const route = liveTimingPathmap[type]
  if (typeof route !== 'string') return undefined
  address.hash = route

  // Options and prepare are chosen by the address, so the route must be in it already.
  const { options, prepare } = getWindowOptions(address.href)
  const target = reused ?? new BrowserWindow(options(address.href))
  // The saved state comes first, so that prepare has the last word: a track map saved as floating
  // comes back not floating once it is opaque.
  setWindowState(target, windowState)
  prepare?.(target, address.href)
  show(target, address)
  return target
}

/** The session's replay once that is synced, otherwise live timing unless the session has none. */
function getTimingRoute(session: SyncData | undefined): string | undefined {
  const replayRoute = getReplayTimingRoute(session)
  // A path alone isn't enough: with Path 'a/' but no session_start the result is the live route.
  // An unknown session gets that too, as only an explicit false rules it out.
  if (replayRoute && notNull(session?.session_start)) return replayRoute
  return session?.live_timing_available === false ? undefined : LIVE_TIMING_ROUTE
}

function getF1TVStreamFromWindowState(streams: readonly F1TVAdditionalStream[], state: unknown) {
  return findF1TVStreamForPlayer(streams, identifyStream(state))
}

/**
 * A state that isn't a record, such as the null of a player without a stream, becomes an identity
 * without any fields.
 */
function identifyStream(state: unknown): StreamIdentity {
  return isRecord(state) ? state : {}
}

function isTransparent({ state }: ListedSetupWindow): boolean {
  return isRecord(state) && state.transparent === true
}

function isValidBrowserWindow({ id }: ListedSetupWindow): boolean {
  return findWindow(id) !== undefined
}

/**
 * Loads when the window was last given another address. If the address is the same but the page
 * itself is elsewhere, nothing happens. If the page is there too, it reloads only when its
 * registered state differs from the saved one.
 */
function show(target: BrowserWindow, { href, searchParams }: URL): void {
  if (addressOf(target) !== href) loadAddress(target, href)
  // A page begins with the state in its address, and may have changed it since.
  else if (target.webContents.getURL() === href) {
    const state = getSetupWindows().find(({ id }) => id === target.id)?.state
    const savedState = parseJson(searchParams.get(SETUP_WINDOW_STATE_PARAMETER) ?? '')
    if (!isDeepEqual(withoutUndefined(state), savedState)) target.reload()
  }
}

/**
 * The saved state has been through JSON, so the current one must go through it too: { zoom: 3,
 * follows: undefined } becomes { zoom: 3 }. An undefined state has no JSON text, hence the
 * fallback.
 */
function withoutUndefined(state: unknown): unknown {
  return parseJson(JSON.stringify(state) ?? '')
}
