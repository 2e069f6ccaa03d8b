import type SvgIcon from '@mui/material/SvgIcon'
import { styled } from '@mui/material/styles'
import type { PropsWithChildren, ReactNode } from 'react'
import { getCurrentTime } from '../../../shared/liveTiming/clock.ts'
import { sessionLabelFromSessionInfo } from '../../../shared/liveTiming/sessionInfo.ts'
import type { F1LiveTimingState, LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { DISPLAY_FONT, LOW_WINDOW } from '../../main_window/kit/theme.ts'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { TimingPanel } from '../feed/TimingPanel.tsx'
import type { F1LiveTiming } from '../hooks/useF1LiveTiming.ts'
import { useTimingPhase } from '../hooks/useTimingPhase.ts'
import { useSampled } from './useSampled.ts'

interface PanelWindowProps {
  readonly title: string
  readonly topics: readonly LiveTimingTopic[]
  /** For topics that grow through a race. */
  readonly readsEngine?: boolean
  readonly isEmpty: (state: F1LiveTimingState) => boolean
  /** `reason` says when there will be something to show. */
  readonly empty: { readonly Icon: typeof SvgIcon; readonly title: string; readonly reason: string }
  /**
   * Should return a memoised component: the state changes less often than this is called.
   * `startTime` is the wall-clock time of feed time 0, where that is known.
   */
  readonly children: (state: F1LiveTimingState, startTime: number | undefined) => ReactNode
}

/** The feed changes many times a second, and some values flap within milliseconds. */
const SAMPLE_INTERVAL_MS = 500

const Surface = styled('main')(({ theme }) => ({
  position: 'fixed',
  inset: 0,
  display: 'flex',
  flexDirection: 'column',
  overflow: 'auto',
  outline: 'none',
  backgroundColor: theme.palette.background.default,
}))

const Header = styled('header')(({ theme }) => ({
  display: 'flex',
  flex: 'none',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: theme.spacing(1.5, 2),
  padding: theme.spacing(1.5, 2),
  borderBottom: `1px solid ${theme.palette.divider}`,
  // The content fills a low window, and what belongs to it can be scrolled to.
  [LOW_WINDOW]: { order: 1, borderTop: `1px solid ${theme.palette.divider}`, borderBottom: 0 },
  '& hgroup': {
    display: 'flex',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    columnGap: 12,
    marginRight: 'auto',
  },
  '& h1': { margin: 0, fontFamily: DISPLAY_FONT, fontSize: 19, fontWeight: 700, lineHeight: 1.3 },
  '& hgroup p': { margin: 0, color: theme.palette.text.secondary, fontSize: 13 },
}))

/** A window that holds one panel, which fills it. */
export function PanelWindow({ title, empty, children, ...panel }: PanelWindowProps) {
  return (
    <PanelSurface title={title}>
      <TimingPanel {...panel} empty={<EmptyPanel {...empty} />}>
        {(timing) => <SampledContent timing={timing} render={children} />}
      </TimingPanel>
    </PanelSurface>
  )
}

/** The window of a panel, without the timing. */
export function PanelSurface({ title, children }: PropsWithChildren<{ title: string }>) {
  useDocumentTitle(`${title} — Ravelton`)
  return (
    <Surface ref={focusForScrolling} tabIndex={0}>
      {children}
    </Surface>
  )
}

/** The keys scroll the panel from the start, as they would a page that scrolls by itself. */
function focusForScrolling(surface: HTMLElement | null): void {
  surface?.focus()
}

/** The panel's name and the session, followed by the panel's controls or legend. */
export function PanelHeader({
  state,
  ...props
}: PropsWithChildren<{ title: string; state: F1LiveTimingState }>) {
  return <PanelTitle {...props} subtitle={sessionLabelFromSessionInfo(state.SessionInfo)} />
}

export function PanelTitle(props: PropsWithChildren<{ title: string; subtitle?: string }>) {
  return (
    <Header>
      <hgroup>
        <h1>{props.title}</h1>
        <p>{props.subtitle}</p>
      </hgroup>
      {props.children}
    </Header>
  )
}

function EmptyPanel({ Icon, title, reason }: PanelWindowProps['empty']) {
  const isIdle = useTimingPhase().phase === 'idle'
  return (
    <EmptyState
      icon={<Icon color="warning" fontSize="large" />}
      title={title}
      description={isIdle ? `Make sure the main live timing is open. ${reason}` : reason}
      containerProps={{ sx: { flex: 1 } }}
    />
  )
}

function SampledContent(props: { timing: F1LiveTiming; render: PanelWindowProps['children'] }) {
  const { state, clock } = props.timing
  const startTime = clock && getCurrentTime(clock) !== undefined ? clock.startTime : undefined
  return props.render(useSampled(state, SAMPLE_INTERVAL_MS), startTime)
}
