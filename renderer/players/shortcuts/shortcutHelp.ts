/*
 * Turns the shortcut table into rows for the help list: it keeps what one engine offers, sorts it
 * into groups and replaces key names and modifier placeholders with the labels of one platform. It
 * binds nothing, but reads the same table as the key bindings, so both change together.
 */
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { PLAYER_SHORTCUTS, SHORTCUT_GROUPS } from './shortcutTable.ts'

const KEY_LABELS: Readonly<Record<string, string>> = {
  space: 'Space',
  enter: 'Enter',
  escape: 'Esc',
  left: '←',
  right: '→',
  up: '↑',
  down: '↓',
  minus: '−',
  equal: '+',
  numpadsubtract: 'Num −',
  numpadadd: 'Num +',
  bracketleft: '[',
  bracketright: ']',
  backslash: '\\',
  slash: '/',
  shift: 'Shift',
  alt: 'Alt',
  ctrl: 'Ctrl',
}

const META_LABELS: Readonly<Record<string, string>> = { darwin: 'Cmd', win32: 'Win' }

export interface ShortcutHelpRow {
  readonly id: string
  /** Each combination as the labels of its keys. */
  readonly combos: readonly (readonly string[])[]
  readonly description: string
  readonly detail?: string
}

export interface ShortcutHelpGroup {
  readonly group: string
  readonly shortcuts: readonly ShortcutHelpRow[]
}

/** One engine's shortcuts, with the key names of one platform. */
export function getShortcutHelp(player: PlayerType, platform = 'darwin'): ShortcutHelpGroup[] {
  const isMac = platform === 'darwin'
  const meta = META_LABELS[platform] ?? 'Super'
  // Only the open engine has Ctrl combinations for the five-frame step. Off macOS its help
  // therefore names Ctrl, while the other engine's names the meta key: "Ctrl 5" against "Super 5"
  // on linux.
  const mod = player === PlayerType.OPEN && !isMac ? 'Ctrl' : meta
  const modAny = isMac ? 'Cmd or Ctrl' : 'Ctrl'

  return SHORTCUT_GROUPS.map((group) => ({
    group,
    shortcuts: Object.entries(PLAYER_SHORTCUTS)
      .filter(([, shortcut]) => shortcut.group === group && shortcut.players.includes(player))
      .map(([id, { keys, display = keys, description, detail }]) => ({
        id,
        combos: display.map((combination) => toLabels(combination, meta)),
        description,
        detail: detail?.replace('{mod}', mod).replace('{modAny}', modAny),
      })),
  })).filter(({ shortcuts }) => shortcuts.length > 0)
}

/**
 * A key without a label of its own is shown in capitals: 'shift+g' becomes ['Shift', 'G'].
 */
function toLabels(combination: string, meta: string): string[] {
  if (combination === 'shift+slash') return ['?']
  return combination
    .split('+')
    .map((key) => (key === 'meta' ? meta : (KEY_LABELS[key] ?? key.toUpperCase())))
}
