import type { BrowserWindow } from 'electron'
import type {
  PlayerStateEntry,
  PlayerWindowData,
  SerializedPlayerWindow,
} from '../../shared/ipc/player.ts'
import type { PlayerCommandMessage } from '../../shared/ipc/playerCommand.ts'
import { RendererIpcMethod } from '../../shared/ipc/rendererIpc.ts'
import type { PlaybackData } from '../../shared/players/records.ts'
import { invokeRendererIpc, NoAnswerError } from '../ipc/rendererIpc.ts'
import { isWindowFullScreen } from '../windows/fullScreen.ts'
import { announceChange } from '../windows/setupRegistry.ts'
import { onWindowClosing } from '../windows/windowClosing.ts'
import { getContentSize, is16By9 } from '../windows/windowShape.ts'

export interface PlayerRecord {
  readonly browserWindow: BrowserWindow
  readonly data: PlayerWindowData
  /** Absent until the page's first position report. */
  readonly playbackData?: PlaybackData
}

const records = new Map<number, PlayerRecord>()

/** The open players by window id, in the order of their first reports. */
export const players: ReadonlyMap<number, PlayerRecord> = records

export function setPlayerData(browserWindow: BrowserWindow, data: PlayerWindowData): void {
  const { id } = browserWindow
  const known = records.get(id)
  records.set(id, { ...known, browserWindow, data })
  if (known) return
  onWindowClosing(browserWindow, () => records.delete(id))
  // A player reports its stream some time after it has registered, and only now can a layout save it.
  announceChange()
}

/** A report from a window that hasn't said what it plays is dropped. */
export function mergePlaybackData({ id }: BrowserWindow, report: PlaybackData): void {
  const known = records.get(id)
  if (known) records.set(id, { ...known, playbackData: { ...known.playbackData, ...report } })
}

export function getPlayerStates(withLatency: boolean): Promise<PlayerStateEntry[]> {
  return Promise.all(
    [...records.values()].map(async ({ browserWindow, data, playbackData }) => ({
      playbackData,
      driverData: data.driverData,
      streamData: data.streamData,
      ...(withLatency && (await askLiveLatency(browserWindow))),
    })),
  )
}

export function serializePlayerBrowserWindow(record: PlayerRecord): SerializedPlayerWindow {
  const { browserWindow, data } = record
  return {
    playerData: data.playerData,
    driverData: data.driverData,
    streamData: data.streamData,
    bounds: { ...browserWindow.getBounds(), ...getContentSize(browserWindow) },
    isFullScreen: isWindowFullScreen(browserWindow),
    isAlwaysOnTop: browserWindow.isAlwaysOnTop(),
    maintainAspectRatio: is16By9(browserWindow),
  }
}

/** Returns the page's answer. Fails with the page's own message, or after 10 s without an answer. */
export function invokePlayerCommand(
  player: BrowserWindow,
  message: PlayerCommandMessage,
): Promise<unknown> {
  return invokeRendererIpc(player, RendererIpcMethod.PLAYER_COMMAND, message)
}

export function closeAllPlayers(sparedIds: readonly number[] = []): void {
  for (const [id, { browserWindow }] of [...records]) {
    if (!sparedIds.includes(id)) browserWindow.close()
  }
}

/** One player that has closed or hangs mustn't hide the others. */
async function askLiveLatency(player: BrowserWindow): Promise<{ liveLatency?: number }> {
  try {
    return {
      liveLatency: await invokeRendererIpc(player, RendererIpcMethod.PLAYER_GET_LIVE_LATENCY),
    }
  } catch (error) {
    if (!(error instanceof NoAnswerError)) throw error
    console.warn(`[players] a player is listed without its latency: ${error.message}`)
    return {}
  }
}
