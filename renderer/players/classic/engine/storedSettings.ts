/*
 * Carries the subtitle size and position from one player to the next through localStorage. The
 * stored record is applied first, and only then is the comparison value read, so applying it
 * doesn't count as a change. Later configuration events write a record only when one of the two
 * settings differs.
 */
import { isRecord, parseJson } from '../../../../shared/records.ts'
import { CLASSIC_PLAYER_SETTINGS_KEY } from '../../../main_window/kit/classicPlayerSettings.ts'
import { onEngineEvent } from '../../engine/engineEvents.ts'
import type { shaka } from '../../engine/shaka.ts'

/** Applies the subtitle size and position that were last chosen in any window, and stores new ones. */
export function keepSubtitleSettings(player: shaka.Player): void {
  const stored = parseJson(localStorage.getItem(CLASSIC_PLAYER_SETTINGS_KEY) ?? '')
  if (isRecord(stored)) player.configure({ textDisplayer: stored })

  let known = readSettings(player)
  onEngineEvent(player, 'configurationchanged', () => {
    const settings = readSettings(player)
    if (settings !== known) localStorage.setItem(CLASSIC_PLAYER_SETTINGS_KEY, settings)
    known = settings
  })
}

/**
 * Gives both settings as one string with a fixed key order, so that `!==` compares their values
 * and the same text can be stored.
 */
function readSettings(player: shaka.Player): string {
  const { fontScaleFactor, positionArea } = player.getConfiguration().textDisplayer
  return JSON.stringify({ fontScaleFactor, positionArea })
}
