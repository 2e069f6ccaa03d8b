import { styled } from '@mui/material/styles'
import { useEffect, useEffectEvent, useState } from 'react'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { DebugTree } from '../../main_window/kit/DebugTree.tsx'
import { RADIO_GATE_DEBUG_METER_HZ } from '../audio/radioGateProtocol.ts'
import { DebugPanel } from './DebugPanel.tsx'
import { type DebugSources, type PlayerDebugData, readDebugData } from './debugData.ts'
import { getOverlayRows } from './overlayRows.ts'

const SAMPLE_INTERVAL_MS = 100

const RawBox = styled('div')(({ theme }) => ({
  position: 'absolute',
  inset: 10,
  zIndex: theme.zIndex.drawer,
  overflow: 'auto',
  fontSize: 12,
  '& > div': { margin: 0 },
}))

/** Samples the player for as long as it is mounted. */
export function DebugView({ sources, isRaw }: { sources: DebugSources; isRaw: boolean }) {
  const [data, setData] = useState<Partial<PlayerDebugData>>({})
  const sample = useEffectEvent(() => setData(readDebugData(sources)))
  useEffect(() => {
    sample()
    const timer = setInterval(sample, SAMPLE_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [])

  // The gate meters only while somebody watches; the samples read its latest record.
  const watchMeter = sources.channelPanner?.watchRadioGateMeter
  useEffect(() => watchMeter?.(RADIO_GATE_DEBUG_METER_HZ, () => {}), [watchMeter])

  const isBroadcast = sources.streamData?.type === AdditionalStreamType.Additional
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the window from going full screen
    <div onDoubleClick={(event) => event.stopPropagation()}>
      {isRaw ? (
        <RawBox>
          <DebugTree data={data} />
        </RawBox>
      ) : (
        <DebugPanel rows={getOverlayRows(data)} isBroadcast={isBroadcast} />
      )}
    </div>
  )
}
