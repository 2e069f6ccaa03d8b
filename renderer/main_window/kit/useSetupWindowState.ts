import { useCallback, useEffect, useRef, useState } from 'react'
import {
  SETUP_WINDOW_STATE_PARAMETER,
  type SetupWindowType,
} from '../../../shared/ipc/setupManager.ts'
import { isDeepEqual, isRecord, parseJson } from '../../../shared/records.ts'
import { readAddressParameter } from './addressParameter.ts'
import { useDeepEqualMemo } from './useDeepEqualMemo.ts'

type StateUpdate<State> = Partial<State> | ((state: Partial<State>) => Partial<State>)

/**
 * Makes this window part of setups: its state is saved with a setup and comes back when that is
 * restored. A restored value wins over a default; a default that the screen changes later wins
 * over both. The first render sees the restored state alone, hence `Partial`.
 */
export function useSetupWindowState<State extends object = Record<string, unknown>>(
  type: SetupWindowType,
  defaults?: State,
) {
  const [state, setState] = useState(readRestoredState)
  // Several updates may come between two renders, and each builds on the one before.
  const latestState = useRef(state)
  const appliedDefaults = useRef<Record<string, unknown>>(undefined)
  const stableDefaults = useDeepEqualMemo(defaults)

  useEffect(() => {
    latestState.current = withDefaults(latestState.current, stableDefaults, appliedDefaults.current)
    appliedDefaults.current = isRecord(stableDefaults) ? stableDefaults : {}
    setState(latestState.current)
    window.f1rv.setupManager.registerWindow(type, latestState.current)
  }, [type, stableDefaults])

  const updateState = useCallback(
    (update: StateUpdate<State>) => {
      const current = latestState.current
      const change =
        typeof update === 'function'
          ? update((isRecord(current) ? current : {}) as Partial<State>)
          : update
      if (isRecord(current)) latestState.current = { ...current, ...change }
      setState(latestState.current)
      void window.f1rv.setupManager.updateState(type, latestState.current)
    },
    [type],
  )

  return { type, state: state as Partial<State>, updateState }
}

/** Whether this window was opened by restoring a setup. */
export function isRestoredWindow(): boolean {
  return readAddressParameter(SETUP_WINDOW_STATE_PARAMETER) !== null
}

function readRestoredState(): unknown {
  return parseJson(readAddressParameter(SETUP_WINDOW_STATE_PARAMETER) ?? '') ?? {}
}

function withDefaults(
  state: unknown,
  defaults: unknown,
  appliedDefaults: Record<string, unknown> | undefined,
): unknown {
  if (!isRecord(defaults)) return state
  if (!isRecord(state)) return defaults

  const taken = Object.entries(defaults).filter(([key, value]) =>
    appliedDefaults ? !isDeepEqual(value, appliedDefaults[key]) : !Object.hasOwn(state, key),
  )
  return taken.length === 0 ? state : { ...state, ...Object.fromEntries(taken) }
}
