/*
 * Catches a screen's render error and puts a notice in its place, inside the page frame or bare,
 * depending on the route. A change in any of the reset keys clears the error and renders the
 * children again. The notice's own button does this by counting up `attempt`.
 */
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import { type PropsWithChildren, useState } from 'react'
import { useLocation } from 'react-router'
import { isPlayerRoute, isRadioPlayerRoute } from '../../../shared/players/playerRoute.ts'
import { codeGroup } from '../kit/codeGroup.tsx'
import { EmptyState } from '../kit/EmptyState.tsx'
import { ErrorBoundary } from '../kit/ErrorBoundary.tsx'
import { useConfig } from '../kit/useConfig.tsx'
import { useSettingsDialog } from '../kit/useSettingsDialog.ts'

/**
 * The frame has its own import, which can fail in turn; the plain title is the fallback for that.
 */
const PageLayout = codeGroup(() => import('../frame/PageLayout.tsx'), {
  failed: <EmptyState title="This screen couldn't be shown" />,
})('PageLayout')

/** Says so when a screen fails to render. Another route or a changed setting tries it again. */
export function ScreenBoundary({ children }: PropsWithChildren) {
  // `key` differs after each navigation, even one to the same path, so following a link to the
  // current screen tries it again.
  const { key, pathname } = useLocation()
  const { config } = useConfig()
  const [attempt, setAttempt] = useState(0)

  // Players and timing have windows of their own, which the navigation doesn't belong in.
  const hasOwnWindow =
    isPlayerRoute(pathname) || isRadioPlayerRoute(pathname) || /\/live-timing(\/|$)/.test(pathname)
  // The count itself means nothing. A new value is enough to reset the outer boundary, which also
  // drops the fallback with everything in it.
  const notice = <ScreenFailure canClose={hasOwnWindow} onRetry={() => setAttempt(attempt + 1)} />
  const framedNotice = (
    // The frame itself may be what failed.
    <ErrorBoundary fallback={notice} resetKeys={[key, config]}>
      <PageLayout>{notice}</PageLayout>
    </ErrorBoundary>
  )
  return (
    <ErrorBoundary
      fallback={hasOwnWindow ? notice : framedNotice}
      resetKeys={[key, pathname, config, attempt]}
    >
      {children}
    </ErrorBoundary>
  )
}

/**
 * Must stand below the settings dialog's host, since `useSettingsDialog` throws without one.
 * Settings are offered because a changed one resets the boundary, which may be all the screen
 * needs.
 */
function ScreenFailure({ canClose, onRetry }: { canClose: boolean; onRetry: () => void }) {
  const { openSettings } = useSettingsDialog()
  return (
    <EmptyState
      title="This screen couldn't be shown"
      action={
        <Stack direction="row" sx={{ flexWrap: 'wrap', justifyContent: 'center', gap: 1 }}>
          <Button variant="contained" onClick={onRetry}>
            Try again
          </Button>
          <Button onClick={() => openSettings()}>Open settings</Button>
          {canClose && <Button onClick={() => window.close()}>Close window</Button>}
        </Stack>
      }
    />
  )
}
