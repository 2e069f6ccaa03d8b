import Snackbar, { type SnackbarOrigin } from '@mui/material/Snackbar'
import SnackbarContent from '@mui/material/SnackbarContent'
import {
  createContext,
  type PropsWithChildren,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useMemo,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { invariant } from '../../../shared/invariant.ts'

export const NOTIFICATION_CONTAINER_CLASS = 'SnackbarContainer-root'

const DEFAULT_DURATION_MS = 1500

export interface NotificationOptions {
  readonly variant?: 'default' | 'success' | 'error' | 'warning' | 'info'
  /** Milliseconds; null keeps the notification until it is closed. */
  readonly autoHideDuration?: number | null
  /** Bottom right when absent. */
  readonly anchorOrigin?: SnackbarOrigin
  readonly action?: (key: number) => ReactNode
}

export interface Notifications {
  /** Shows `message` once those before it have gone, and gives the key that closes it. */
  enqueue(message: ReactNode, options?: NotificationOptions): number
  close(key: number): void
}

interface Notification extends NotificationOptions {
  readonly key: number
  readonly message: ReactNode
  readonly isClosing?: boolean
}

const NotificationsContext = createContext<Notifications | undefined>(undefined)
const StageContext = createContext<HTMLElement | undefined>(undefined)

/** The window's notifications: one at a time, in order of arrival. */
export function NotificationQueue({ children }: PropsWithChildren) {
  const [queue, setQueue] = useState<readonly Notification[]>([])

  const notifications = useMemo((): Notifications => {
    let lastKey = 0
    return {
      enqueue(message, options) {
        const key = ++lastKey
        setQueue((waiting) => [...waiting, { ...options, key, message }])
        return key
      },
      close: (key) => setQueue((waiting) => withClosed(waiting, key)),
    }
  }, [])

  // An outlet can move this element without mounting the notification in it again.
  const [stage] = useState(() => document.createElement('div'))
  useEffect(() => {
    if (!stage.isConnected) document.body.append(stage)
    return () => stage.remove()
  }, [stage])

  const [shown] = queue
  return (
    <NotificationsContext value={notifications}>
      <StageContext value={stage}>{children}</StageContext>
      {shown &&
        createPortal(
          <NotificationView
            key={shown.key}
            notification={shown}
            onClose={() => notifications.close(shown.key)}
            onGone={() => setQueue((waiting) => waiting.filter(({ key }) => key !== shown.key))}
          />,
          stage,
        )}
    </NotificationsContext>
  )
}

/** Put this in a modal dialog whose notifications have actions: the keyboard reaches nothing outside it. */
export function NotificationOutlet() {
  const stage = useContext(StageContext)
  const adopt = useCallback(
    (outlet: HTMLDivElement) => {
      if (!stage) return
      // The dialog has hidden everything outside it from screen readers.
      stage.removeAttribute('aria-hidden')
      outlet.append(stage)
      return () => document.body.append(stage)
    },
    [stage],
  )
  return <div ref={adopt} />
}

/** The same object for the life of the page. */
export function useNotifications(): Notifications {
  const notifications = useContext(NotificationsContext)
  invariant(notifications, 'useNotifications needs a NotificationQueue above it')
  return notifications
}

/** The one that shows fades out first; one that still waits just leaves the queue. */
function withClosed(queue: readonly Notification[], key: number): readonly Notification[] {
  const [shown, ...waiting] = queue
  return shown?.key === key
    ? [{ ...shown, isClosing: true }, ...waiting]
    : queue.filter((notification) => notification.key !== key)
}

interface NotificationViewProps {
  notification: Notification
  onClose: () => void
  onGone: () => void
}

function NotificationView({ notification, onClose, onGone }: NotificationViewProps) {
  const { variant = 'default', autoHideDuration = DEFAULT_DURATION_MS } = notification
  // One that was closed before it could open has nothing to fade out, so its transition never ends.
  const leaveUnlessOpened = useEffectEvent(() => {
    if (notification.isClosing) onGone()
  })
  useEffect(() => leaveUnlessOpened(), [])

  return (
    <Snackbar
      className={NOTIFICATION_CONTAINER_CLASS}
      anchorOrigin={notification.anchorOrigin ?? { vertical: 'bottom', horizontal: 'right' }}
      open={!notification.isClosing}
      autoHideDuration={autoHideDuration}
      // With many windows open, the one that shows the notification is often not the focused one.
      disableWindowBlurListener
      onClose={(_event, reason) => reason !== 'clickaway' && onClose()}
      slotProps={{ transition: { onExited: onGone } }}
    >
      <SnackbarContent
        message={notification.message}
        action={notification.action?.(notification.key)}
        sx={{
          ...(variant !== 'default' && { bgcolor: `${variant}.dark`, color: '#fff' }),
          // A notification is light on a dark page, where the page's own colour for this would be lost.
          '& button.Mui-focusVisible': { outlineColor: 'currentColor' },
        }}
      />
    </Snackbar>
  )
}
