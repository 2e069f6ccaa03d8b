/*
 * Carries out the player queries and mutations on the open windows. Most resolvers are wrapped by
 * onPlayer, which finds the player by its id, strips nulls from the arguments and then calls the
 * actual resolver. Window matters such as bounds and full screen are settled here on the browser
 * window, while playback matters go to the player's page as commands through send. describePlayer
 * builds the answer to both queries from the registry's record and the live window.
 */
import type { Rectangle } from 'electron'
import { GraphQLError } from 'graphql'
import type { WindowLevel } from '../../../shared/config/enumerations.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { PlayerCommand, type PlayerCommandMessage } from '../../../shared/ipc/playerCommand.ts'
import {
  AlwaysOnTopLevel,
  type DriverHeaderMode,
  PlayerType,
} from '../../../shared/localInterface.ts'
import { DriverHeaderMode as PageHeaderMode } from '../../../shared/players/records.ts'
import { invokePlayerCommand, type PlayerRecord, players } from '../../players/registry.ts'
import { isWindowFullScreen, setWindowFullScreen } from '../../windows/fullScreen.ts'
import { is16By9 } from '../../windows/windowShape.ts'
import { createPlayer, type PlayerCreateInput } from './createPlayer.ts'
import { withoutNulls } from './withoutNulls.ts'

/**
 * The Record type makes the compiler demand an entry here for each level added to the enum.
 */
const WINDOW_LEVELS: Readonly<Record<AlwaysOnTopLevel, WindowLevel>> = {
  NORMAL: 'normal',
  FLOATING: 'floating',
  TORN_OFF_MENU: 'torn-off-menu',
  MODAL_PANEL: 'modal-panel',
  MAIN_MENU: 'main-menu',
  STATUS: 'status',
  POP_UP_MENU: 'pop-up-menu',
  SCREEN_SAVER: 'screen-saver',
}

export const resolvers = {
  Query: {
    players: () => [...players.values()].map(describePlayer),
    player: onPlayer(describePlayer),
  },
  Mutation: {
    // Nulls are stripped first, as createPlayer's defaults and its check for undefined would both
    // let a null through.
    playerCreate: (_root: unknown, { input }: { input: PlayerCreateInput }) =>
      createPlayer(withoutNulls(input)),

    playerDelete: onPlayer(({ browserWindow }) => {
      browserWindow.close()
      return true
    }),

    playerSetFullscreen: onPlayer<{ fullscreen?: boolean }>(
      ({ browserWindow }, { fullscreen = !isWindowFullScreen(browserWindow) }) => {
        // Without a value, the default in the parameter list has already read the window's state
        // and inverted it. The requested state is returned; the window isn't asked again.
        setWindowFullScreen(browserWindow, fullscreen)
        return fullscreen
      },
    ),

    playerSetAlwaysOnTop: onPlayer<{ alwaysOnTop?: boolean; level?: AlwaysOnTopLevel }>(
      ({ browserWindow }, { alwaysOnTop = !browserWindow.isAlwaysOnTop(), level }) => {
        // A call without a level gets FLOATING, whereas createPlayer uses the level from the
        // settings.
        browserWindow.setAlwaysOnTop(alwaysOnTop, WINDOW_LEVELS[level ?? AlwaysOnTopLevel.FLOATING])
        return alwaysOnTop
      },
    ),

    playerSetBounds: onPlayer<{ bounds: Partial<Rectangle> }>(({ browserWindow }, { bounds }) => {
      // Electron keeps the members that are left out. Reading the bounds back supplies all four,
      // which the schema's Rectangle requires.
      browserWindow.setBounds(bounds)
      return browserWindow.getBounds()
    }),

    playerSetVolume: onPlayer<{ volume: number }>(async (player, { volume }) => {
      // Awaiting the command lets a rejection reach the caller as an error instead of a volume
      // that was never set.
      await send(player, { command: PlayerCommand.SET_VOLUME, data: { volume } })
      return volume
    }),

    playerSetPaused: onPlayer<{ paused?: boolean }>(
      async (player, { paused = !player.playbackData?.paused }) => {
        // Before the first playback report the toggle yields true, a pause, which agrees with
        // describeState reporting such a player as not paused.
        await send(player, { command: PlayerCommand.SET_PAUSED, data: { paused } })
        return paused
      },
    ),

    playerSetMuted: onPlayer<{ muted?: boolean }>((player, data) =>
      send(player, { command: PlayerCommand.SET_MUTED, data }),
    ),

    playerSeekTo: onPlayer<{ absolute?: number; relative?: number }>((player, data) =>
      send(player, { command: PlayerCommand.SEEK, data }),
    ),

    playerSync: onPlayer((player) => send(player, { command: PlayerCommand.SYNC })),

    playerSetSpeedometerVisibility: onPlayer<{ visible?: boolean }>((player, data) =>
      send(player, { command: PlayerCommand.TOGGLE_SPEEDOMETER, data }),
    ),

    playerSetDriverHeaderMode: onPlayer<{ mode: DriverHeaderMode }>(async (player, { mode }) => {
      // The schema's mode is a name, which is translated here into the page's own value. The
      // caller gets the name back.
      const data = { mode: PageHeaderMode[mode] }
      await send(player, { command: PlayerCommand.SET_DRIVER_HEADER_MODE, data })
      return mode
    }),
  },
}

/** A resolver that gets the player named by `id`, and the other arguments without their nulls. */
function onPlayer<Args>(resolve: (player: PlayerRecord, args: Args) => unknown) {
  // Removing nulls matters to the toggles: a default in a parameter list replaces undefined but
  // not null.
  return (_root: unknown, { id, ...args }: { id: unknown }) => {
    const player = players.get(castId(id))
    if (!player) {
      throw new GraphQLError('Player not found', { extensions: { code: 'PLAYER_NOT_FOUND' } })
    }
    return resolve(player, withoutNulls(args as Args))
  }
}

/**
 * The registry is keyed by numbers while GraphQL delivers an ID as a string, so "12" has to become
 * 12. Text without leading digits becomes NaN, which matches no player and ends in
 * PLAYER_NOT_FOUND.
 */
function castId(id: unknown): number {
  if (typeof id === 'number') return id
  if (typeof id === 'string') return Number.parseInt(id, 10)
  throw new GraphQLError(
    `Invalid ID, expected number or numeric string, got ${JSON.stringify(id)}`,
    { extensions: { code: 'INVALID_ID' } },
  )
}

function send({ browserWindow }: PlayerRecord, message: PlayerCommandMessage): Promise<unknown> {
  return invokePlayerCommand(browserWindow, message)
}

function describePlayer(player: PlayerRecord) {
  const { browserWindow, data } = player
  // A player without stream data counts as ADDITIONAL.
  const isOnBoard = data.streamData?.type === AdditionalStreamType.Obc
  return {
    id: String(browserWindow.id),
    type: isOnBoard ? PlayerType.OBC : PlayerType.ADDITIONAL,
    state: describeState(player),
    driverData: data.driverData,
    streamData: data.streamData,
    bounds: browserWindow.getBounds(),
    fullscreen: isWindowFullScreen(browserWindow),
    alwaysOnTop: browserWindow.isAlwaysOnTop(),
    maintainAspectRatio: is16By9(browserWindow),
  }
}

/**
 * Fills in defaults for a player that hasn't reported yet, because the schema forbids null for all
 * but the two positions.
 */
function describeState({ data: { playerData }, playbackData }: PlayerRecord) {
  const { ts, paused, isLive, currentTime } = playbackData ?? {}
  // The report's ts is in milliseconds. If it is 2500 ms old, the player is playing and
  // currentTime is 60, the interpolated position is 62.5. A paused player, or one without a
  // report, adds 0.
  const playedSeconds = paused === false && ts ? (Date.now() - ts) / 1000 : 0
  return {
    ts: (ts ?? 0) / 1000,
    paused: paused ?? false,
    muted: playerData?.muted ?? false,
    volume: playerData?.volume ?? 100,
    live: isLive ?? false,
    currentTime,
    interpolatedCurrentTime: currentTime === undefined ? undefined : currentTime + playedSeconds,
  }
}
