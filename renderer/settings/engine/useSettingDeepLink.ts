/*
 * Leads the user to one setting's row. The caller stores an id, and once the rows are ready an
 * effect looks the row up, scrolls to it and flashes it.
 */
import { alpha, useTheme } from '@mui/material/styles'
import { useEffect, useState } from 'react'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { type SettingsSchema, sectionIdOfSetting, settingRowId } from './nodes.ts'

const MISSING_NOTICE_MS = 5000
const FLASH_MS = 1500

/**
 * Returns the operation that scrolls to a setting's row and flashes it. It waits for `isReady`,
 * which tells that the section's rows are laid out.
 */
export function useSettingDeepLink(
  content: HTMLElement | null,
  sections: SettingsSchema,
  isReady: boolean,
) {
  const [pendingId, setPendingId] = useState<string>()
  const { enqueue } = useNotifications()
  const flashColor = alpha(useTheme().palette.primary.main, 0.24)

  useEffect(() => {
    if (pendingId === undefined || !isReady) return
    // Cleared at once, so that the effect does its work once for each request and the same id can
    // be asked for again.
    setPendingId(undefined)
    if (!sectionIdOfSetting(sections, pendingId)) {
      enqueue('That setting has moved or no longer exists', { autoHideDuration: MISSING_NOTICE_MS })
    }
    // An unknown id has no row either, so after the notice the content scrolls to the top.
    const row = document.getElementById(settingRowId(pendingId))
    if (row) reveal(row, flashColor)
    else content?.scrollTo({ top: 0 })
  }, [pendingId, isReady, sections, content, enqueue, flashColor])

  return setPendingId
}

function reveal(row: HTMLElement, color: string): void {
  const prefersStillness = matchMedia('(prefers-reduced-motion: reduce)').matches
  row.scrollIntoView({ block: 'start', behavior: prefersStillness ? 'instant' : 'smooth' })
  // With reduced motion the colour is held and then dropped near the end, instead of fading in and
  // out.
  const keyframes = prefersStillness
    ? { backgroundColor: [color, color, 'transparent'], offset: [0, 0.99, 1] }
    : { backgroundColor: ['transparent', color, color, 'transparent'], offset: [0, 0.2, 0.6, 1] }
  row.animate(keyframes, { duration: FLASH_MS, easing: 'ease-in-out' })
}
