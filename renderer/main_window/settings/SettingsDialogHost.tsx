import { type PropsWithChildren, useCallback, useMemo, useRef, useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { NavigationType, useLocation, useNavigationType } from 'react-router'
import { hasPlayerKeys } from '../../../shared/players/playerRoute.ts'
import { codeGroup } from '../kit/codeGroup.tsx'
import { ErrorBoundary } from '../kit/ErrorBoundary.tsx'
import { useNotifications } from '../kit/notifications.tsx'
import { useChangeEffect } from '../kit/useChangeEffect.ts'
import {
  SettingsDialogContext,
  type SettingsDialogControls,
  type SettingsRequest,
} from '../kit/useSettingsDialog.ts'

const SettingsDialog = codeGroup(() => import('../../settings/SettingsDialog.tsx'))(
  'SettingsDialog',
)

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

  const { pathname, search } = useLocation()
  const shortcut = { enableOnFormTags: true, enableOnContentEditable: true, preventDefault: true }
  useHotkeys('ctrl+shift+s', () => openSettings(), shortcut)
  useHotkeys('*', () => openSettings(), {
    ...shortcut,
    // In a player the comma key, with any modifier, steps back through frames.
    enabled: !hasPlayerKeys(pathname),
    ignoreEventWhen: (event) => !isSettingsComma(event),
  })

  // A link would otherwise open its page unseen behind the dialog. Pages that move on by themselves
  // leave it open: the start gate, also behind the settings' own route, and all that replace their
  // history entry.
  const navigationType = useNavigationType()
  useChangeEffect(pathname + search, (...pages) => {
    const isPassingGate = navigationType === NavigationType.Push && pages[0] === '/'
    const isReplaced = navigationType === NavigationType.Replace
    const isSettingsRoute = pages.some((page) => page.startsWith('/settings'))
    if (!isPassingGate && !isReplaced && !isSettingsRoute) closeSettings()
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

/** Ctrl or Command with the comma, by its place or by its character: layouts have it on other keys. */
function isSettingsComma({
  code,
  key,
  ctrlKey,
  metaKey,
  shiftKey,
  altKey,
}: KeyboardEvent): boolean {
  return (code === 'Comma' || key === ',') && ctrlKey !== metaKey && !shiftKey && !altKey
}
