/*
 * Shows titled figures in a translucent panel over the video, placed to suit the kind of feed. The
 * caller passes a fresh list of rows for each sample, and every row is drawn by a memoized
 * component. The two helpers prepare values for such rows: one picks a colour for the buffer, the
 * other formats numbers.
 */
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/**
 * The title also serves as the React key, so it must be unique within a panel.
 */
export type DebugRow = readonly [title: string, value?: string | number, color?: 'green' | 'red']

/** The broadcast feeds have their timing tower on the left. */
const BESIDE_TOWER = { top: '4.8%', left: '17.1%', right: '4.8%', maxHeight: '90.4%' }
/**
 * The height leaves 116 px free: 48 above the panel and 68 below it.
 */
const BELOW_HEADER = { top: 48, left: 24, right: 24, maxHeight: 'calc(100% - 116px)' }

const COLORS = { green: '#66bb6a', red: '#f44336' }

const Panel = styled('dl')(({ theme }) => ({
  position: 'absolute',
  zIndex: theme.zIndex.drawer,
  boxSizing: 'border-box',
  display: 'flex',
  flexWrap: 'wrap',
  gap: theme.spacing(0.75, 2),
  margin: 0,
  padding: theme.spacing(1.5),
  overflow: 'hidden auto',
  font: '11px/1.35 monospace',
  color: '#fff',
  background: 'rgba(0, 0, 0, 0.7)',
  borderRadius: theme.shape.borderRadius,
  '& dt': { fontWeight: 'bold' },
  '& dd': { margin: 0, overflowWrap: 'anywhere', whiteSpace: 'pre-wrap' },
}))

/** Rows of figures over the video, on either engine. */
export function DebugPanel(props: { rows: readonly DebugRow[]; isBroadcast: boolean }) {
  const backdropFilter = useConfig().config.disableBackgroundBlur ? undefined : 'blur(10px)'
  return (
    <Panel style={{ ...(props.isBroadcast ? BESIDE_TOWER : BELOW_HEADER), backdropFilter }}>
      {props.rows.map(([title, value, color]) => (
        <DebugDataRow key={title} title={title} value={value} color={color} />
      ))}
    </Panel>
  )
}

/** A live player that keeps up has buffered nearly all that lies between it and real time. */
export function rateBuffer(forwardSeconds: number, latency = 0): 'green' | 'red' {
  // With a latency of 15 s and 3 s buffered, 12 s are missing, which is red; exactly 10 is still
  // green. Without a latency, any buffer of 0 or more is green.
  return latency - forwardSeconds > 10 ? 'red' : 'green'
}

/**
 * Gives `undefined` for a missing, NaN or infinite value, which leaves the row's figure blank;
 * 1.239 gives "1.24".
 */
export function toDecimals(value: number | undefined, decimals = 2): string | undefined {
  return Number.isFinite(value) ? value?.toFixed(decimals) : undefined
}

/**
 * The props are plain strings and numbers, so `memo` can compare them by value, and a new sample
 * renders only the rows that changed.
 */
const DebugDataRow = memo(function DebugDataRow(props: {
  title: string
  value: DebugRow[1]
  color: DebugRow[2]
}) {
  return (
    <div>
      <dt>{props.title}</dt>
      <dd style={{ color: props.color && COLORS[props.color] }}>{props.value}</dd>
    </div>
  )
})
