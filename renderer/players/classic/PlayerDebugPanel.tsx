/*
 * Reads a fresh set of rows from the engine at a fixed rate and shows them in the shared debug
 * panel. The rows are state of this component, so a sample re-renders only the panel.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import type { F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { DebugPanel, type DebugRow } from '../debug/DebugPanel.tsx'
import { type DebugInputs, readDebugRows } from './debugRows.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'

interface PlayerDebugPanelProps {
  engine: SdkPlayer
  getInputs: () => DebugInputs
  currentAdditionalStream?: F1TVAdditionalStream
}

/**
 * Fifteen samples a second, one about every 67 ms.
 */
const SAMPLE_INTERVAL_MS = 1000 / 15

/** Live figures about the engine. It samples only while shown, without re-rendering the page. */
export function PlayerDebugPanel(props: PlayerDebugPanelProps) {
  const [rows, setRows] = useState<readonly DebugRow[]>([])
  // An effect event sees the latest props, so the timer can start once and still read a replaced
  // engine.
  const sample = useEffectEvent(() => setRows(readDebugRows(props.engine, props.getInputs())))
  useEffect(() => {
    // Fills the panel at once instead of after the first interval.
    sample()
    const timer = setInterval(sample, SAMPLE_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [])

  const isBroadcast = props.currentAdditionalStream?.type === AdditionalStreamType.Additional
  return <DebugPanel rows={rows} isBroadcast={isBroadcast} />
}
