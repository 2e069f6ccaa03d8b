/*
 * Draws a frame along the window's edge that fades in while `active` is true, with corners rounded
 * to fit the window. The radius depends on the configuration, the platform and whether the window
 * fills the screen. On Windows it also needs an asynchronous answer about the system version,
 * which is kept for the whole module, so corners are square until it arrives.
 */
import { styled } from '@mui/material/styles'
import { useEffect, useState } from 'react'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useWindowSize } from '../../main_window/kit/useWindowSize.ts'

interface ClientHints {
  getHighEntropyValues(hints: string[]): Promise<{ platformVersion?: string }>
}

const MACOS_CORNER_PX = 17
const WINDOWS_11_CORNER_PX = 8
/** Windows 11 reports this platform version or a later one in the client hints. */
const WINDOWS_11_PLATFORM_VERSION = 13

/**
 * The frame stays mounted and lets the mouse through. The state being entered sets the transition,
 * so it appears in 150 ms and fades in 300 ms.
 */
const Frame = styled('div')(({ theme }) => ({
  position: 'fixed',
  inset: 0,
  zIndex: theme.zIndex.drawer + 1,
  border: `3px solid ${theme.palette.success.main}`,
  pointerEvents: 'none',
  opacity: 0,
  transition: 'opacity 300ms ease-in',
  '&[data-radio-active="true"]': { opacity: 1, transition: 'opacity 150ms ease-out' },
}))

/** A green frame around the window while the driver's radio is heard. */
export function RadioGateOutline({ active }: { active: boolean }) {
  return <Frame data-radio-active={active} style={{ borderRadius: useWindowCornerRadius() }} />
}

function useWindowCornerRadius(): number {
  const { squarePlayerCorners } = useConfig().config
  const { platform } = window.f1rv
  const [isWindows11, setIsWindows11] = useState(false)
  useEffect(() => {
    if (platform === 'win32') void askIsWindows11().then(setIsWindows11)
  }, [platform])
  // The sizes below are read again whenever the window is resized.
  useWindowSize()

  const isFullScreen = outerWidth >= screen.width && outerHeight >= screen.height
  if (squarePlayerCorners || isFullScreen) return 0
  if (platform === 'darwin') return MACOS_CORNER_PX
  // A maximized window leaves the taskbar free: 1920 x 1040 on a 1920 x 1080 screen isn't full
  // screen, yet it gets square corners on Windows.
  const fillsScreen = outerWidth >= screen.availWidth && outerHeight >= screen.availHeight
  return isWindows11 && !fillsScreen ? WINDOWS_11_CORNER_PX : 0
}

let windows11Answer: Promise<boolean> | undefined

function askIsWindows11(): Promise<boolean> {
  const { userAgentData } = navigator as { userAgentData?: ClientHints }
  // Without client hints the version parses to NaN, and NaN >= 13 is false. A rejected request
  // also counts as false, and that answer is kept too.
  windows11Answer ??= Promise.resolve(
    userAgentData?.getHighEntropyValues(['platformVersion']),
  ).then(
    (hints) => Number.parseInt(hints?.platformVersion ?? '', 10) >= WINDOWS_11_PLATFORM_VERSION,
    () => false,
  )
  return windows11Answer
}
