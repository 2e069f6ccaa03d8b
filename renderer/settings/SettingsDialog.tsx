/*
 * Wraps the settings body in a modal dialog and owns the search query, which the search field, the
 * body and the closing logic share. Escape with a query that isn't blank clears it instead of
 * closing. With a blank query, or after a click on the backdrop, the dialog closes.
 */
import Dialog from '@mui/material/Dialog'
import useMediaQuery from '@mui/material/useMediaQuery'
import { useRef, useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { NotificationOutlet } from '../main_window/kit/notifications.tsx'
import type { SettingsRequest } from '../main_window/kit/useSettingsDialog.ts'
import { SettingsDefaultsProvider } from './engine/defaults.tsx'
import { SettingsBody } from './SettingsBody.tsx'
import { SettingsSearchField } from './SettingsSearchField.tsx'

interface SettingsDialogProps {
  open: boolean
  request: SettingsRequest
  onClose: () => void
}

const SMALL_WINDOW = '(width < 600px), (height < 600px)'

export function SettingsDialog({ open, request, onClose }: SettingsDialogProps) {
  const [query, setQuery] = useState('')
  const searchInput = useRef<HTMLInputElement>(null)
  // With `noSsr` the first render already has the right answer, so a small window doesn't start
  // with the large layout.
  const isFullScreen = useMediaQuery(SMALL_WINDOW, { noSsr: true })

  useHotkeys(
    window.f1rv.platform === 'darwin' ? 'meta+f' : 'ctrl+f',
    () => {
      // Selecting the old query lets the next keystroke replace it. The shortcut also works from
      // within form fields.
      searchInput.current?.focus()
      searchInput.current?.select()
    },
    { enabled: open, enableOnFormTags: true, preventDefault: true },
  )

  return (
    <Dialog
      open={open}
      onClose={(_event, reason) =>
        reason === 'escapeKeyDown' && query.trim() ? setQuery('') : onClose()
      }
      fullScreen={isFullScreen}
      fullWidth
      maxWidth={false}
      slotProps={{
        paper: {
          'aria-label': 'Settings',
          'aria-labelledby': undefined,
          sx: {
            flexDirection: 'row',
            overflow: 'hidden',
            height: isFullScreen ? undefined : '90vh',
          },
        },
        transition: {
          // Runs after the opening transition, and without scrolling, so that focusing doesn't
          // move the content.
          onEntered: () => searchInput.current?.focus({ preventScroll: true }),
          // Clearing the query only now keeps the search results in place while the dialog fades
          // out.
          onExited: () => setQuery(''),
        },
      }}
    >
      <SettingsDefaultsProvider>
        <SettingsBody
          query={query}
          onQueryChange={setQuery}
          request={request}
          searchField={
            <SettingsSearchField query={query} onChange={setQuery} inputRef={searchInput} />
          }
          onClose={onClose}
        />
      </SettingsDefaultsProvider>
      <NotificationOutlet />
    </Dialog>
  )
}
