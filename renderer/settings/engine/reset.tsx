import Button from '@mui/material/Button'
import type { ConfigLayer } from '../../../shared/config/config.ts'
import { focusPlace } from '../../main_window/kit/lastingFocus.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { reportFailedSave } from '../../main_window/kit/useConfig.tsx'
import type { ConfigKey } from './nodes.ts'

/** Only the reset button of a key's own row touches these. */
export const RESET_PRESERVED_KEYS: ReadonlySet<string> = new Set<ConfigKey>([
  'analyticsConsent',
  'linuxSecretStore',
  'installId',
])

export const RESET_ALL = 'all'

type ResetTarget = readonly ConfigKey[] | typeof RESET_ALL

const UNDO_OFFERED_MS = 6000

/** The operation removes keys from the user's file and offers to undo that. It never rejects. */
export function useResetSettings(): (target: ResetTarget, message: string) => Promise<void> {
  const { enqueue } = useNotifications()

  return async (target, message) => {
    if (target.length === 0) return
    // The pressed button usually vanishes, and the Tab key wouldn't reach "Undo" in time.
    const { activeElement } = document
    const pressedByKey =
      activeElement instanceof HTMLElement && activeElement.matches(':focus-visible')
        ? { button: activeElement, place: activeElement.closest<HTMLElement>('[id], header') }
        : undefined
    try {
      const snapshot = await window.f1rv.config.getRaw()
      await window.f1rv.config.setRaw(withReset(snapshot, target)).catch(reportFailedSave)
      enqueue(message, {
        autoHideDuration: UNDO_OFFERED_MS,
        action: (key) => (
          <UndoResetButton
            notificationKey={key}
            snapshot={snapshot}
            target={target}
            pressedByKey={pressedByKey}
          />
        ),
      })
    } catch (error) {
      console.error("Couldn't reset the settings", error)
    }
  }
}

interface UndoResetButtonProps {
  notificationKey: number
  snapshot: ConfigLayer
  target: ResetTarget
  /** The button that reset the settings, if that was done by keyboard, and the row or header that it stands in. */
  pressedByKey: { button: HTMLElement; place: HTMLElement | null } | undefined
}

function UndoResetButton(props: UndoResetButtonProps) {
  const { notificationKey, snapshot, target, pressedByKey } = props
  const { close } = useNotifications()

  async function undo(): Promise<void> {
    const { getRaw, setRaw } = window.f1rv.config
    close(notificationKey)
    // "Undo" goes away with the focus. If the other button has gone too, a new one will stand in the same place.
    if (pressedByKey?.button.isConnected) pressedByKey.button.focus()
    else if (pressedByKey?.place) focusPlace(pressedByKey.place)
    try {
      const restored = target === RESET_ALL ? snapshot : withUndo(await getRaw(), snapshot, target)
      await setRaw(restored).catch(reportFailedSave)
    } catch (error) {
      console.error("Couldn't undo the reset", error)
    }
  }

  return (
    <Button
      size="small"
      color="inherit"
      autoFocus={pressedByKey !== undefined}
      onClick={() => void undo()}
    >
      Undo
    </Button>
  )
}

function withReset(stored: ConfigLayer, target: ResetTarget): ConfigLayer {
  const stays = (key: string) =>
    target === RESET_ALL ? RESET_PRESERVED_KEYS.has(key) : !target.includes(key as ConfigKey)
  return Object.fromEntries(Object.entries(stored).filter(([key]) => stays(key)))
}

/** The reset keys as the snapshot had them, and all others as they are now, in the snapshot's order. */
function withUndo(
  current: ConfigLayer,
  snapshot: ConfigLayer,
  resetKeys: readonly ConfigKey[],
): ConfigLayer {
  const keys = Object.keys({ ...snapshot, ...current }) as ConfigKey[]
  const entries = keys.map((key) => [key, (resetKeys.includes(key) ? snapshot : current)[key]])
  return Object.fromEntries(entries.filter(([, value]) => value !== undefined))
}
