/*
 * Holds the one table of player shortcuts, from which both the key bindings and the help list are
 * made. An entry says which keys trigger an action, how the help describes it and which engines
 * offer it, but not what the action does: handlers are attached elsewhere by the entry's id.
 * getShortcutKeys turns entries into the single string that the hotkey hook expects. How far a
 * modified key moves is read from the event in the handler, so the `detail` texts have to be kept
 * in step with those functions by hand.
 */
import { PlayerType } from '../../../shared/config/enumerations.ts'

/**
 * The help list shows its groups in this order. It walks this array to collect the rows, and the
 * type of `group` is derived from it, so an entry can't name a group that would never be shown.
 */
export const SHORTCUT_GROUPS = ['Playback', 'Volume', 'Sync and live', 'View'] as const

export interface PlayerShortcut {
  /**
   * A combination with a modifier needs an entry of its own: 'left' alone doesn't cover
   * Shift+Left. The handler is the same for all of them and looks at the event's modifiers to
   * choose the step.
   */
  readonly keys: readonly string[]
  /**
   * Combinations bound on one engine in addition to `keys`. The help list doesn't read them, so
   * they need a mention in `detail` if users are to find them.
   */
  readonly extraKeys?: Readonly<Partial<Record<PlayerType, readonly string[]>>>
  /** Shown in the help list in place of `keys`. */
  readonly display?: readonly string[]
  /** Stands between the keys in place of the comma, where that is one of them. */
  readonly splitKey?: string
  readonly group: (typeof SHORTCUT_GROUPS)[number]
  readonly description: string
  /** "{mod}" and "{modAny}" stand for the platform's modifier keys. */
  readonly detail?: string
  /**
   * Only the help list filters by this. getShortcutKeys returns the keys of any id for any engine,
   * so the list has to match what each engine's page binds.
   */
  readonly players: readonly PlayerType[]
}

const BOTH = [PlayerType.OPEN, PlayerType.COMMERCIAL]

/**
 * `satisfies` checks each entry but keeps the exact names, from which ShortcutId is made. Within a
 * group, the help shows entries in the order they are written here.
 */
const SHORTCUTS = {
  playPause: { keys: ['space'], group: 'Playback', description: 'Play or pause', players: BOTH },
  pauseAll: {
    keys: ['shift+space'],
    group: 'Playback',
    description: 'Play or pause all players',
    players: BOTH,
  },
  seekBack: {
    keys: ['left', 'shift+left', 'alt+left'],
    display: ['left'],
    group: 'Playback',
    description: 'Seek back 10 s',
    detail: 'Shift 30 s, Alt 1 s',
    players: BOTH,
  },
  seekForward: {
    keys: ['right', 'shift+right', 'alt+right'],
    display: ['right'],
    group: 'Playback',
    description: 'Seek forward 10 s',
    detail: 'Shift 30 s, Alt 1 s',
    players: BOTH,
  },
  frameBack: {
    keys: [',', 'shift+,', 'meta+,', 'alt+,'],
    extraKeys: { [PlayerType.OPEN]: ['ctrl+,'] },
    display: [','],
    splitKey: '|',
    group: 'Playback',
    description: 'Step back one frame',
    detail: 'Shift 10 frames, {mod} 5, Alt 25',
    players: BOTH,
  },
  frameForward: {
    keys: ['.', 'shift+.', 'meta+.', 'alt+.'],
    extraKeys: { [PlayerType.OPEN]: ['ctrl+.'] },
    display: ['.'],
    splitKey: '|',
    group: 'Playback',
    description: 'Step forward one frame',
    detail: 'Shift 10 frames, {mod} 5, Alt 25',
    players: BOTH,
  },
  speedDown: { keys: ['bracketleft'], group: 'Playback', description: 'Slower', players: BOTH },
  speedUp: { keys: ['bracketright'], group: 'Playback', description: 'Faster', players: BOTH },
  speedReset: {
    keys: ['backslash'],
    group: 'Playback',
    description: 'Normal speed',
    players: BOTH,
  },
  fullscreen: {
    keys: ['enter'],
    group: 'Playback',
    description: 'Toggle full screen',
    players: BOTH,
  },
  exitFullscreen: {
    keys: ['escape'],
    group: 'Playback',
    description: 'Exit full screen',
    players: BOTH,
  },
  mute: { keys: ['m'], group: 'Volume', description: 'Mute or unmute', players: BOTH },
  volumeDown: {
    keys: ['minus', 'shift+minus', 'numpadsubtract'],
    display: ['minus'],
    group: 'Volume',
    description: 'Volume down 5%',
    detail: 'Shift 10%',
    players: BOTH,
  },
  volumeUp: {
    keys: ['equal', 'shift+equal', 'numpadadd'],
    display: ['equal'],
    group: 'Volume',
    description: 'Volume up 5%',
    detail: 'Shift 10%',
    players: BOTH,
  },
  syncPlayers: {
    keys: ['s'],
    group: 'Sync and live',
    description: 'Sync all players to this one',
    players: BOTH,
  },
  goLive: { keys: ['l'], group: 'Sync and live', description: 'Return to live', players: BOTH },
  sessionStart: {
    keys: ['shift+g'],
    group: 'Sync and live',
    description: 'Jump to session start',
    players: [PlayerType.OPEN],
  },
  latencyUp: {
    keys: ['up', 'alt+up', 'ctrl+up', 'meta+up', 'shift+up'],
    display: ['up'],
    group: 'Sync and live',
    description: 'Raise the target latency 1 s',
    detail: 'Shift 0.1 s, Alt 0.02 s, {modAny} 0.5 s',
    players: BOTH,
  },
  latencyDown: {
    keys: ['down', 'alt+down', 'ctrl+down', 'meta+down', 'shift+down'],
    display: ['down'],
    group: 'Sync and live',
    description: 'Lower the target latency 1 s',
    detail: 'Shift 0.1 s, Alt 0.02 s, {modAny} 0.5 s',
    players: BOTH,
  },
  latencyReset: {
    keys: ['r'],
    group: 'Sync and live',
    description: 'Reset the target latency',
    players: BOTH,
  },
  latencyTracker: {
    keys: ['alt+l'],
    group: 'Sync and live',
    description: 'Turn the latency tracker on or off',
    players: [PlayerType.OPEN],
  },
  driverHeader: {
    keys: ['t'],
    group: 'View',
    description: 'Cycle the driver header',
    players: BOTH,
  },
  audioPan: {
    keys: ['p'],
    group: 'View',
    description: 'Pan audio: centre, left, right',
    players: BOTH,
  },
  radioGatePanel: {
    keys: ['shift+r'],
    group: 'View',
    description: 'Show or hide the radio gate panel',
    detail: 'Onboards only',
    players: [PlayerType.OPEN],
  },
  debugData: {
    keys: ['d'],
    group: 'View',
    description: 'Show or hide debug data',
    players: [PlayerType.COMMERCIAL],
  },
  help: {
    keys: ['shift+slash'],
    group: 'View',
    description: 'Show or hide this list',
    players: BOTH,
  },
} satisfies Record<string, PlayerShortcut>

export type ShortcutId = keyof typeof SHORTCUTS

/** In the order of the help list. */
export const PLAYER_SHORTCUTS: Readonly<Record<ShortcutId, PlayerShortcut>> = SHORTCUTS

/** The key string that binds these actions on one engine. */
export function getShortcutKeys(player: PlayerType, ...ids: [ShortcutId, ...ShortcutId[]]): string {
  // The first id's separator joins the keys of all ids, so actions that are bound together must
  // agree on it. For frameBack on the open engine the result is ",|shift+,|meta+,|alt+,|ctrl+,";
  // joined by commas, the comma key itself would be lost. The parameter type asks for at least one
  // id because ids[0] is read here.
  return ids
    .map((id) => PLAYER_SHORTCUTS[id])
    .flatMap(({ keys, extraKeys }) => [...keys, ...(extraKeys?.[player] ?? [])])
    .join(PLAYER_SHORTCUTS[ids[0]].splitKey ?? ',')
}
