/*
 * Puts up the buttons that save, open and reveal window setups, or layouts in the other variant,
 * along with the dialogs behind them. Each exported toolbar keeps one piece of state through
 * useDialogs, the name of the dialog now shown. The inner Toolbar reports a click as such a name,
 * and propsOf turns the name into the open flag of the matching dialog. As a single name is held,
 * at most one dialog of a toolbar is open at a time.
 */
import Folder from '@mui/icons-material/Folder'
import Save from '@mui/icons-material/Save'
import ViewQuilt from '@mui/icons-material/ViewQuilt'
import Button from '@mui/material/Button'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { usePlayerCount } from '../../components/arrangements/savedArrangements.ts'
import { useSetupWindows } from '../../main_window/kit/useSetupWindows.ts'
import type { ContentProps, DialogProps } from './ArrangementDialog.tsx'
import { OpenLayoutDialog, SaveLayoutDialog } from './layoutDialogs.tsx'
import { OpenSetupDialog, SaveSetupDialog } from './setupDialogs.tsx'

/**
 * The buttons ask only for 'save' and 'open'; 'legacy' is reached from inside the setups' open
 * dialog.
 */
type DialogName = 'save' | 'open' | 'legacy'

interface SetupsToolbarProps extends ContentProps {
  readonly sessionInfo: SyncData | undefined
}

interface ToolbarProps {
  readonly saveLabel: string
  readonly saveHint: string
  readonly canSave: boolean
  readonly openLabel: string
  readonly onShow: (dialog: DialogName) => void
  readonly onReveal: () => void
}

/**
 * The session info is split off from the other props so that it goes to the setup dialog alone,
 * while both opening dialogs share the rest.
 */
export function SetupsToolbar({ sessionInfo, ...content }: SetupsToolbarProps) {
  const canSave = useSetupWindows().length > 0
  const { show, propsOf } = useDialogs()
  return (
    <>
      <Toolbar
        saveLabel="Save setup"
        saveHint={
          canSave
            ? 'Save the currently opened windows and their positions'
            : 'You must first open and arrange player and live timing windows before you can save your setup'
        }
        canSave={canSave}
        openLabel="Open setup"
        onShow={show}
        onReveal={() => void window.f1rv.setupManager.revealConfigFile()}
      />
      <SaveSetupDialog {...propsOf('save')} />
      <OpenSetupDialog
        {...propsOf('open')}
        {...content}
        sessionInfo={sessionInfo}
        onOpenLegacyLayoutClick={() => show('legacy')}
      />
      <OpenLayoutDialog {...propsOf('legacy')} {...content} />
    </>
  )
}

/** Takes the place of the setups' toolbar while the setting `enableSetups` is off. */
export function LayoutsToolbar(content: ContentProps) {
  // A count of zero and a missing count both become false and keep the save button disabled.
  const canSave = Boolean(usePlayerCount())
  const { show, propsOf } = useDialogs()
  return (
    <>
      <Toolbar
        saveLabel="Save layout"
        saveHint={
          canSave
            ? 'Save the currently opened streams and their positions'
            : 'You must first open and arrange player windows before you can save your layout'
        }
        canSave={canSave}
        openLabel="Open saved layout"
        onShow={show}
        onReveal={() => window.f1rv.layouts.revealLayoutsFile()}
      />
      <SaveLayoutDialog {...propsOf('save')} />
      <OpenLayoutDialog {...propsOf('open')} {...content} />
    </>
  )
}

function useDialogs() {
  const [shown, show] = useState<DialogName>()
  // With 'open' shown, propsOf('open') gives open: true and propsOf('save') gives open: false. At
  // first the name is undefined, which matches no dialog.
  const propsOf = (name: DialogName): DialogProps => ({
    open: shown === name,
    // Clears the name whichever dialog asks for it. A dialog that closes itself and brings up
    // another must therefore close first and show second, or the new one would vanish as well.
    onClose: () => show(undefined),
  })
  return { show, propsOf }
}

function Toolbar({ saveLabel, saveHint, canSave, openLabel, onShow, onReveal }: ToolbarProps) {
  // Chooses only the wording of the tooltip: 'darwin' is macOS, and every other platform gets the
  // second name.
  const fileManager = window.f1rv.platform === 'darwin' ? 'Finder' : 'File Explorer'
  return (
    <Stack direction="row" spacing={1} sx={{ ml: 'auto', alignItems: 'center' }}>
      <Tooltip describeChild title={saveHint}>
        {/* A disabled button gets no pointer events, so the tooltip hangs on its wrapper. */}
        <span>
          <Button
            variant="contained"
            startIcon={<Save />}
            disabled={!canSave}
            onClick={() => onShow('save')}
          >
            {saveLabel}
          </Button>
        </span>
      </Tooltip>
      <Button variant="outlined" startIcon={<ViewQuilt />} onClick={() => onShow('open')}>
        {openLabel}
      </Button>
      <Tooltip title={`Reveal configuration file in ${fileManager}`}>
        <IconButton size="small" onClick={onReveal}>
          <Folder />
        </IconButton>
      </Tooltip>
    </Stack>
  )
}
