/*
 * Draws the timing window's own toolbar buttons, a driver filter and a debug copy, and hands the
 * window-opening callback on to ToolbarButtons. It keeps no state: the selection comes in as a
 * prop, and clicks go back out through callbacks.
 */
import BugReport from '@mui/icons-material/BugReport'
import FilterAlt from '@mui/icons-material/FilterAlt'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { memo } from 'react'
import type { F1DriverSelection } from '../../../shared/ipc/f1DriverSelection.ts'
import { ToolbarButtons } from '../../components/timing-window/TimingToolbar.tsx'

interface F1ToolbarButtonsProps {
  readonly selection: F1DriverSelection
  readonly onToggleFilter: () => void
  readonly onCopyState: () => void
  readonly onOpenWindows: () => void
}

/**
 * The memo saves a render only while `selection` and the callbacks keep their identity, so callers
 * should pass stable functions.
 */
export const F1ToolbarButtons = memo(function F1ToolbarButtons(props: F1ToolbarButtonsProps) {
  const { selectionMode, selectedDrivers } = props.selection
  const isFiltering = selectionMode === 'filter'
  return (
    <ToolbarButtons onOpenWindows={props.onOpenWindows}>
      {selectedDrivers.length > 0 && (
        <Tooltip title="Show only the selected drivers">
          <IconButton
            aria-pressed={isFiltering}
            color={isFiltering ? 'info' : 'default'}
            onClick={props.onToggleFilter}
          >
            <FilterAlt />
          </IconButton>
        </Tooltip>
      )}
      <Tooltip title="Copy debug information">
        <IconButton onClick={props.onCopyState}>
          <BugReport />
        </IconButton>
      </Tooltip>
    </ToolbarButtons>
  )
})
