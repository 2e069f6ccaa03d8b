import Box from '@mui/material/Box'
import {
  type MouseEvent,
  type PropsWithChildren,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { useWindowDrag } from '../main_window/kit/useWindowDrag.ts'

const IDLE_AFTER_MS = 3000
const OVERLAY_CONTROLS = '.shaka-no-propagation:not(.shaka-top-controls)'

interface PlayerContainerProps extends PropsWithChildren {
  onIdleStateChange?: (isIdle: boolean) => void
}

/** The black ground of a player window: it drags the window, and a double click fills the screen. */
export function PlayerContainer({ children, onIdleStateChange }: PlayerContainerProps) {
  const { isIdle, wakeForAWhile, stayAwake } = useIdleState()
  const { handleMouseDown } = useWindowDrag({ ignoreSelector: OVERLAY_CONTROLS })

  const report = useEffectEvent((isNowIdle: boolean) => onIdleStateChange?.(isNowIdle))
  useEffect(() => void report(isIdle), [isIdle])

  return (
    <Box
      onMouseMove={wakeForAWhile}
      onContextMenu={stayAwake}
      // The menu can move the window away from the pointer, which may never come back.
      onMouseLeave={({ nativeEvent }) => !nativeEvent.relatedTarget && wakeForAWhile()}
      onMouseDown={handleMouseDown}
      onDoubleClick={toggleFullScreen}
      sx={{
        position: 'relative',
        display: 'flex',
        alignItems: 'center',
        height: '100vh',
        overflow: 'hidden',
        bgcolor: '#000',
        cursor: isIdle ? 'none' : undefined,
      }}
    >
      {children}
    </Box>
  )
}

function useIdleState() {
  const [isIdle, setIsIdle] = useState(true)
  const timer = useRef<number>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  function stayAwake(): void {
    clearTimeout(timer.current)
    setIsIdle(false)
  }

  function wakeForAWhile(): void {
    stayAwake()
    timer.current = window.setTimeout(() => setIsIdle(true), IDLE_AFTER_MS)
  }

  // As with the engine's own controls, Tab shows the buttons until the mouse moves, so that they can be reached.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Tab') stayAwake()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])

  return { isIdle, wakeForAWhile, stayAwake }
}

function toggleFullScreen({ target, currentTarget }: MouseEvent): void {
  // React also hands us the events of dialogs, where a double click selects a word.
  if (target instanceof Node && currentTarget.contains(target)) {
    window.f1rv.layouts.toggleFullscreen()
  }
}
