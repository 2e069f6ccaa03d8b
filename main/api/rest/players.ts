/*
 * Lists the open player windows and changes two of their states on request. Both changes name
 * their window by browserWindowId in the body, which requirePlayerWindow checks and looks up in
 * the shared registry before anything is done.
 */
import type { BrowserWindow } from 'electron'
import { PlayerCommand } from '../../../shared/ipc/playerCommand.ts'
import { isRecord } from '../../../shared/records.ts'
import {
  invokePlayerCommand,
  players,
  serializePlayerBrowserWindow,
} from '../../players/registry.ts'
import { setWindowFullScreen } from '../../windows/fullScreen.ts'
import { APIError, jsonRoute } from './answers.ts'

export const getPlayers = jsonRoute(() => {
  // No open player is answered with a 404, not with an empty list.
  if (players.size === 0) {
    throw new APIError('No player data, do you have any player windows open?', 404)
  }
  return [...players].map(([browserWindowId, record]) => ({
    browserWindowId,
    ...serializePlayerBrowserWindow(record),
  }))
})

// Unlike the GraphQL mutations, these two take a missing value for true and never toggle.

export const postPlayerFullscreen = jsonRoute(({ body }) => {
  // The window is looked up first, so a missing body is refused before fullScreen is read from it.
  // Null counts as missing and gives true; so does the text "false", since Boolean takes any text
  // but the empty one for true.
  setWindowFullScreen(requirePlayerWindow(body), Boolean(body.fullScreen ?? true))
  return { success: true }
})

/**
 * The answer waits for the player command and passes on what it returned.
 */
export const postPlayerPaused = jsonRoute(async ({ body }) => {
  const result = await invokePlayerCommand(requirePlayerWindow(body), {
    command: PlayerCommand.SET_PAUSED,
    data: { paused: Boolean(body.paused ?? true) },
  })
  return { success: true, result }
})

/**
 * A body that can't name a window is a 400, and an id that no player has is a 404. The id must be
 * a number other than 0; the text "3" is refused, as the registry's keys are numbers.
 */
function requirePlayerWindow(body: unknown): BrowserWindow {
  if (!body) throw new APIError('No body provided', 400)
  const id = isRecord(body) ? body.browserWindowId : undefined
  if (!id || typeof id !== 'number') throw new APIError('No browserWindowId provided', 400)
  const player = players.get(id)
  if (!player) throw new APIError('No player found for browserWindowId', 404)
  return player.browserWindow
}
