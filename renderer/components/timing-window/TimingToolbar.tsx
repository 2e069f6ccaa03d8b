import OpenInNew from '@mui/icons-material/OpenInNew'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { memo, type PropsWithChildren, useEffect, useState } from 'react'
import { CAPTURE_ACTIVE_CLASS } from '../../../shared/capture.ts'
import { QuickSettings } from './QuickSettings.tsx'

const IDLE_AFTER_MS = 3000
/** Kept free at the end of the page, so that the bar never covers it. */
const CLEARANCE_PX = 90

const Bar = styled('div')(({ theme }) => ({
  position: 'fixed',
  inset: 'auto 0 0',
  zIndex: 1000,
  display: 'flex',
  alignItems: 'center',
  gap: theme.spacing(2),
  height: 68,
  paddingInline: theme.spacing(2),
  borderTop: `1px solid ${theme.palette.divider}`,
  backgroundColor: theme.palette.mode === 'dark' ? '#0a0a0a' : '#eee',
  transition: theme.transitions.create('transform'),
  // It also stays while a field is being edited, the keyboard is in it or one of its menus is open.
  '&[data-idle="true"]:not(:hover, :has(:focus-visible, [aria-expanded="true"]))': {
    transform: 'translateY(100%)',
  },
  [`.${CAPTURE_ACTIVE_CLASS} &`]: { display: 'none' },
}))

/** The bar at the bottom of a timing window, which slides away while the pointer rests. */
export function TimingToolbar({ children }: PropsWithChildren) {
  const isIdle = useIsPointerIdle()
  return (
    <>
      <div style={{ height: CLEARANCE_PX }} />
      <Bar role="toolbar" data-idle={isIdle}>
        {children}
      </Bar>
    </>
  )
}

/** The buttons at the toolbar's right end. `children` stand in front of those that all series have. */
export const ToolbarButtons = memo(function ToolbarButtons(
  props: PropsWithChildren<{ onOpenWindows: () => void }>,
) {
  return (
    <Stack direction="row" sx={{ ml: 'auto', gap: 0.5 }}>
      {props.children}
      <OpenLiveTimingWindowsButton onClick={props.onOpenWindows} />
      <QuickSettings />
    </Stack>
  )
})

function OpenLiveTimingWindowsButton({ onClick }: { onClick: () => void }) {
  return (
    <Tooltip title="Open additional live timing windows">
      <IconButton onClick={onClick}>
        <OpenInNew />
      </IconButton>
    </Tooltip>
  )
}

function useIsPointerIdle(): boolean {
  const [isIdle, setIsIdle] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    function noteActivity(): void {
      setIsIdle(false)
      clearTimeout(timer)
      timer = setTimeout(() => setIsIdle(true), IDLE_AFTER_MS)
    }
    noteActivity()
    const listening = new AbortController()
    window.addEventListener('pointermove', noteActivity, { signal: listening.signal })
    window.addEventListener('click', noteActivity, { signal: listening.signal })
    return () => {
      listening.abort()
      clearTimeout(timer)
    }
  }, [])
  return isIdle
}
