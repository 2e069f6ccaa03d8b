import Snackbar, { type SnackbarOrigin } from '@mui/material/Snackbar'
import SnackbarContent from '@mui/material/SnackbarContent'
import {
  createContext,
  type PropsWithChildren,
  type ReactNode,
  useContext,
  useMemo,
  useState,
} from 'react'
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

  const [shown] = queue
  return (
    <NotificationsContext value={notifications}>
      {children}
      {shown && (
        <NotificationView
          key={shown.key}
          notification={shown}
          onClose={() => notifications.close(shown.key)}
          onGone={() => setQueue((waiting) => waiting.filter(({ key }) => key !== shown.key))}
        />
      )}
    </NotificationsContext>
  )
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
        sx={variant === 'default' ? undefined : { bgcolor: `${variant}.dark`, color: '#fff' }}
      />
    </Snackbar>
  )
}
