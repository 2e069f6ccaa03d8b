import GlobalStyles from '@mui/material/GlobalStyles'
import { keyframes, styled } from '@mui/material/styles'
import type { PropsWithChildren } from 'react'
import { caption, figures } from '../../timing/timingStyle.ts'
import { barBackground, HEADER_HEIGHT_PX } from './headerStyle.ts'

interface HeaderBarProps {
  /** Whether content that doesn't fit can be scrolled to. */
  readonly isScrollable?: boolean
  /** Underlines the bar while the track isn't clear. */
  readonly flagColor?: string
}

const MORE_SIGN_WIDTH_PX = 48

const hideAtEnd = keyframes({ '0%, 95%': { opacity: 1 }, '100%': { opacity: 0 } })

const Bar = styled('header')(({ theme }) => ({
  position: 'fixed',
  inset: '0 0 auto',
  zIndex: 1000,
  display: 'flex',
  alignItems: 'center',
  gap: theme.spacing(3),
  height: HEADER_HEIGHT_PX,
  paddingInline: theme.spacing(2),
  outline: '1px solid rgba(255, 255, 255, 0.1)',
  backgroundColor: barBackground(theme),
  transition: theme.transitions.create('box-shadow'),
  userSelect: 'none',
  // The state of the track comes first where it would be out of view behind the session's name and clocks.
  '@media (width < 640px)': { '& > [role="status"]': { order: -1 } },
  // An arrow over the right edge until the bar is scrolled to its end. When all of it fits, the
  // animation has no scrolling to follow, and the arrow stays hidden.
  '&[data-scrollable="true"]::after': {
    content: '"›" / ""',
    position: 'sticky',
    right: theme.spacing(-2),
    flex: 'none',
    alignSelf: 'stretch',
    width: MORE_SIGN_WIDTH_PX,
    // It takes no room, not even that of the gap before it.
    marginLeft: `calc(${theme.spacing(-3)} - ${MORE_SIGN_WIDTH_PX}px)`,
    paddingRight: theme.spacing(1),
    background: `linear-gradient(to right, transparent, ${barBackground(theme)} 60%)`,
    fontSize: 32,
    lineHeight: `${HEADER_HEIGHT_PX - 6}px`,
    textAlign: 'right',
    pointerEvents: 'none',
    opacity: 0,
    animation: `${hideAtEnd} linear`,
    animationTimeline: 'scroll(inline)',
  },
}))

/** What gets the keyboard's focus is scrolled clear of this bar, the table's heading and the toolbar. */
const CLEAR_OF_BARS = { html: { scrollPaddingBlock: `${HEADER_HEIGHT_PX + 40}px 72px` } }

/** The session's name as an `h1`, under an optional `p` and beside an optional flag. */
export const HeaderTitle = styled('div')(({ theme }) => ({
  display: 'flex',
  flexShrink: 0,
  alignItems: 'center',
  gap: theme.spacing(1.5),
  '& h1': { ...figures, margin: 0, fontSize: 22, lineHeight: '28px' },
  '& p': { ...caption, margin: 0, color: theme.palette.text.secondary },
}))

/** The bar that is fixed to the top of a timing window. It keeps its height free in the page. */
export function HeaderBar({
  isScrollable = true,
  flagColor,
  children,
}: PropsWithChildren<HeaderBarProps>) {
  return (
    <>
      <GlobalStyles styles={CLEAR_OF_BARS} />
      <Bar
        data-scrollable={isScrollable}
        style={{
          overflowX: isScrollable ? 'auto' : 'hidden',
          boxShadow: flagColor && `0 3px 0 ${flagColor}`,
        }}
      >
        {children}
      </Bar>
      <div style={{ height: HEADER_HEIGHT_PX }} />
    </>
  )
}
