/*
 * Opens the window's settings dialog from a route, with the start gate behind it, and moves the
 * history off that route once the dialog closes.
 */
import { useEffect } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useSettingsDialog } from '../kit/useSettingsDialog.ts'
import { StartGate } from '../start/StartGate.tsx'

/** Lets menus and links open the settings dialog, at the query's "section" or "setting". */
export function SettingsRoute() {
  const location = useLocation()
  const navigate = useNavigate()
  const { openSettings } = useSettingsDialog()

  useEffect(() => {
    function leaveRoute(): void {
      // The window may already show another page when the dialog closes; stepping back would then
      // leave that page.
      if (!window.location.hash.startsWith('#/settings')) return
      // An idx of 0 or none means there is no earlier page here, so '/' replaces the entry.
      if (window.history.state?.idx > 0) void navigate(-1)
      else void navigate('/', { replace: true })
    }

    const query = new URLSearchParams(location.search)
    openSettings(
      { section: query.get('section') ?? undefined, setting: query.get('setting') ?? undefined },
      { onClose: leaveRoute },
    )
  }, [location, navigate, openSettings])

  return <StartGate />
}
