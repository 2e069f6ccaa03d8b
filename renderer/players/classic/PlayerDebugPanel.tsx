import { styled } from '@mui/material/styles'
import { memo, useEffect, useEffectEvent, useState } from 'react'
import type { F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type DebugInputs, type DebugRow, readDebugRows } from './debugRows.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'

interface PlayerDebugPanelProps {
  engine: SdkPlayer
  getInputs: () => DebugInputs
  currentAdditionalStream?: F1TVAdditionalStream
}

const SAMPLE_INTERVAL_MS = 1000 / 15

/** The broadcast feeds have their timing tower on the left. */
const BESIDE_TOWER = { top: '4.8vh', left: '17.1vw', right: '4.8vw', maxHeight: '90.4vh' }
const BELOW_HEADER = { top: 48, left: 24, right: 24, maxHeight: 'calc(100vh - 116px)' }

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
  '& dd': { margin: 0, overflowWrap: 'anywhere' },
}))

/** Live figures about the engine. It samples only while shown, without re-rendering the page. */
export function PlayerDebugPanel(props: PlayerDebugPanelProps) {
  const { config } = useConfig()
  const [rows, setRows] = useState<readonly DebugRow[]>([])
  const sample = useEffectEvent(() => setRows(readDebugRows(props.engine, props.getInputs())))
  useEffect(() => {
    sample()
    const timer = setInterval(sample, SAMPLE_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [])

  const isBroadcast = props.currentAdditionalStream?.type === AdditionalStreamType.Additional
  const backdropFilter = config.disableBackgroundBlur ? undefined : 'blur(10px)'
  return (
    <Panel style={{ ...(isBroadcast ? BESIDE_TOWER : BELOW_HEADER), backdropFilter }}>
      {rows.map(([title, value, color]) => (
        <DebugDataRow key={title} title={title} value={value} color={color} />
      ))}
    </Panel>
  )
}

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
