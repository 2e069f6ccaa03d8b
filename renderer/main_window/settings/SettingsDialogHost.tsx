import { type PropsWithChildren, useCallback, useMemo, useRef, useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { useLocation } from 'react-router'
import { codeGroup } from '../kit/codeGroup.tsx'
import { ErrorBoundary } from '../kit/ErrorBoundary.tsx'
import { useNotifications } from '../kit/notifications.tsx'
import {
  SettingsDialogContext,
  type SettingsDialogControls,
  type SettingsRequest,
} from '../kit/useSettingsDialog.ts'

const SettingsDialog = codeGroup(() => import('../../settings/SettingsDialog.tsx'))(
  'SettingsDialog',
)

// In a player the comma key, with any modifier, steps back through frames.
const PLAYER_SHORTCUTS = ['ctrl+shift+s']
const SHORTCUTS = ['meta+comma', 'ctrl+comma', ...PLAYER_SHORTCUTS]
const PLAYER_ROUTE = /^\/(player|play\/|admin\/sync)|\/(video|livestream)\//

/** Owns the window's one settings dialog and the keys that open it. */
export function SettingsDialogHost({ children }: PropsWithChildren) {
  const [open, setOpen] = useState(false)
  const [request, setRequest] = useState<SettingsRequest>()
  const closeHandler = useRef<() => void>(undefined)

  const openSettings = useCallback<SettingsDialogControls['openSettings']>((place, options) => {
    if (options?.onClose) closeHandler.current = options.onClose
    setRequest((previous) => ({ ...place, id: (previous?.id ?? 0) + 1 }))
    setOpen(true)
  }, [])

  const closeSettings = useCallback(() => {
    const onClose = closeHandler.current
    closeHandler.current = undefined
    setOpen(false)
    onClose?.()
  }, [])

  const { enqueue } = useNotifications()
  function reportFailure(): void {
    enqueue("The settings couldn't be shown", { variant: 'error' })
    closeSettings()
  }

  const { pathname } = useLocation()
  useHotkeys(PLAYER_ROUTE.test(pathname) ? PLAYER_SHORTCUTS : SHORTCUTS, () => openSettings(), {
    enableOnFormTags: true,
    enableOnContentEditable: true,
    preventDefault: true,
  })

  const controls = useMemo(
    () => ({ open, openSettings, closeSettings }),
    [open, openSettings, closeSettings],
  )
  return (
    <SettingsDialogContext value={controls}>
      {children}
      <ErrorBoundary fallback={null} onError={reportFailure} resetKeys={[request]}>
        {request && <SettingsDialog open={open} request={request} onClose={closeSettings} />}
      </ErrorBoundary>
    </SettingsDialogContext>
  )
}
