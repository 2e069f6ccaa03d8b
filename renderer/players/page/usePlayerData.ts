/*
 * Keeps the player's preferences in React state and copies them into the window state, from which
 * a setup can restore them. The flow goes one way after the start: saved preferences are read for
 * the initial value only.
 */
import { useCallback, useEffect, useState } from 'react'
import {
  type PlayerData,
  playerDataToPlayerState,
  playerStateToPlayerData,
} from '../../../shared/players/playerData.ts'
import { NORMAL_MAX_VOLUME_PERCENT } from '../../../shared/players/volume.ts'
import { isRecord, parseJson } from '../../../shared/records.ts'
import { readAddressParameter } from '../../main_window/kit/addressParameter.ts'
import type { PlayerWindow } from './usePlayerWindowState.ts'

/** The preferences that the opener has put into the window's address. */
export function readOpenerPlayerData(): PlayerData {
  const given = parseJson(readAddressParameter('playerData') ?? '')
  return isRecord(given) ? given : {}
}

/** The preferences of this window's player. What a setup saved wins over what the opener gave. */
export function usePlayerData(
  fromOpener: PlayerData,
  { state, updateState }: PlayerWindow,
  maxVolume: number,
) {
  const [playerData, setPlayerData] = useState((): PlayerData => {
    const { volume = NORMAL_MAX_VOLUME_PERCENT, ...others } = {
      ...fromOpener,
      ...playerStateToPlayerData(state.playerState),
    }
    // Starts muted unless a preference says otherwise. The cap matters when the limit has dropped
    // since saving: 150 with a maximum of 100 becomes 100.
    return { muted: true, ...others, volume: Math.min(volume, maxVolume) }
  })
  const changePlayerData = useCallback(
    (change: PlayerData) => setPlayerData((current) => ({ ...current, ...change })),
    [],
  )

  useEffect(
    () => updateState({ playerState: playerDataToPlayerState(playerData) }),
    [playerData, updateState],
  )

  return [playerData, changePlayerData] as const
}
