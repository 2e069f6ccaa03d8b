/*
 * Turns the tracker's current mode into an icon, a short label and an explanation, and lays them
 * out as one row. The texts sit in a table keyed by mode, and the component only looks up its
 * entry, so it holds no state and changes only with its prop.
 */
import CheckCircle from '@mui/icons-material/CheckCircle'
import Info from '@mui/icons-material/Info'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import Warning from '@mui/icons-material/Warning'
import Tooltip from '@mui/material/Tooltip'
import { LatencyRow, LatencyValue } from '../sync/LiveLatencyRows.tsx'
import { LowLatencyMode } from './engine/LowLatency.ts'

/**
 * The lookup below has no fallback, so every mode that can be passed in needs an entry here. A
 * mode without one would make the destructuring throw and the row fail to render. The icons are
 * elements created once, when the module loads, and shared by all renders.
 */
const LowLatencyModeInfo = {
  [LowLatencyMode.SUSPENDED]: {
    icon: <Warning color="warning" fontSize="small" />,
    label: 'Suspended',
    tooltip:
      "The low-latency tracker is in suspended state and isn't tracking your latency. Try pausing/playing to trigger it again.",
  },
  [LowLatencyMode.IDLE]: {
    icon: <CheckCircle color="success" fontSize="small" />,
    label: 'Idle',
    tooltip: 'The low-latency tracker is in idle state and is at the configured latency target.',
  },
  [LowLatencyMode.CATCHING_UP]: {
    icon: <Info color="info" fontSize="small" />,
    label: 'Catching up',
    tooltip:
      'The latency is currently behind your target latency, and the player is speeding up to catch the latency target.',
  },
  [LowLatencyMode.FALLING_BACK]: {
    icon: <Info color="info" fontSize="small" />,
    label: 'Falling back',
    tooltip:
      'The latency is currently ahead of your target latency, and the player is slowing down to catch the latency target.',
  },
}

/** The row of the latency dialog that only the Classic engine has. */
export function LowLatencyRow({ mode }: { mode: LowLatencyMode }) {
  const { icon, label, tooltip } = LowLatencyModeInfo[mode]
  return (
    <LatencyRow
      title="Low latency state"
      description="Determines the current state of the low-latency tracker"
    >
      <Tooltip title={tooltip}>
        <LatencyValue>
          {icon}
          {label}
          <InfoOutlined color="action" fontSize="small" />
        </LatencyValue>
      </Tooltip>
    </LatencyRow>
  )
}
