/*
 * Shows the timing layouts as a row of tabs and lets the T key show or hide that row. Whether it
 * is visible lives in the configuration, not in local state, so the choice is shared with whatever
 * else edits that setting. The selected layout belongs to the parent, which is told the id of a
 * clicked tab.
 */
import Stack from '@mui/material/Stack'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { memo, type ReactNode } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import type { LiveTimingLayout } from '../../../shared/config/liveTimingLayouts.ts'
import { UNLESS_TYPING } from '../../main_window/kit/hotkeyOptions.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

interface LayoutTabsProps {
  readonly layouts: readonly LiveTimingLayout[]
  /** The id of the layout that is shown. */
  readonly value: number | undefined
  readonly onChange: (id: number) => void
  /** Stands at the end of the row. Pass a constant element, or the tabs render with every change of the timing. */
  readonly action?: ReactNode
}

/** The height includes the space under the tabs. */
export const TABS_HEIGHT_PX = 45

export const LayoutTabs = memo(function LayoutTabs({
  layouts,
  value,
  onChange,
  action,
}: LayoutTabsProps) {
  const { config, updateConfig } = useConfig()
  const { enqueue } = useNotifications()
  const isShown = config.liveTimingLayoutsShowTabList

  function toggleTabList(): void {
    // Only hiding needs the hint, because afterwards nothing of the row is left to show how to get
    // it back.
    if (isShown) {
      enqueue("Press 't' again to toggle the tab list", { variant: 'info', autoHideDuration: 3000 })
    }
    void updateConfig({ liveTimingLayoutsShowTabList: !isShown })
  }
  // Registered above the early return, so the key also works while the row is hidden and can bring
  // it back.
  useHotkeys('t', toggleTabList, UNLESS_TYPING)

  if (!isShown) return null
  // Tabs takes false to mean that no tab is selected. It gets that when there are no layouts or no
  // value yet, while an id of 0 still counts as a value.
  return (
    <Stack
      direction="row"
      sx={{ alignItems: 'center', mb: 0.5, borderBottom: 1, borderColor: 'divider' }}
    >
      <Tabs
        aria-label="Layouts"
        variant="scrollable"
        textColor="inherit"
        indicatorColor="secondary"
        value={layouts.length > 0 && (value ?? false)}
        onChange={(_event, id) => onChange(id)}
        sx={{ minHeight: 0, flex: 1 }}
      >
        {layouts.map(({ id, label }) => (
          <Tab
            key={id}
            value={id}
            label={label}
            sx={{ minHeight: 40, py: 0, fontFamily: DISPLAY_FONT, fontWeight: 700 }}
          />
        ))}
      </Tabs>
      {action}
    </Stack>
  )
})
