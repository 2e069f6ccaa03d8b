/*
 * Holds the dialogs that save the open windows as a setup and that open a saved one. The save
 * dialog has a tab for a new name and one for an existing setup, and both end in saveSetup, which
 * takes a snapshot, reads the list again and writes it whole. The open dialog passes the picked
 * setup to the bridge with the content and session it applies to. It can also lead to the older
 * layouts, which its empty state explains.
 */
import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import DialogTitle from '@mui/material/DialogTitle'
import Stack from '@mui/material/Stack'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import TextField from '@mui/material/TextField'
import Typography from '@mui/material/Typography'
import { useEffect, useState } from 'react'
import type { Setup } from '../../../shared/ipc/setupManager.ts'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { countOf } from '../../../shared/text.ts'
import {
  useSavedLayouts,
  useSavedSetups,
  useSetupWindowCount,
} from '../../components/arrangements/savedArrangements.ts'
import { trackFeature } from '../../main_window/kit/analytics.ts'
import { ExternalLink } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import {
  ArrangementDialog,
  type ContentProps,
  type DialogProps,
  Obstacle,
} from './ArrangementDialog.tsx'
import { type PickerOption, SetupPicker } from './pickers.tsx'

interface OpenSetupDialogProps extends DialogProps, ContentProps {
  readonly sessionInfo: SyncData | undefined
  readonly onOpenLegacyLayoutClick: () => void
}

export function SaveSetupDialog({ open, onClose }: DialogProps) {
  const { setups = [], refresh } = useSavedSetups(open)
  const count = useSetupWindowCount(open)
  const [tab, setTab] = useState<'create' | 'update'>('create')
  const [name, setName] = useState('')
  const [choice, setChoice] = useState<PickerOption<string>>()
  const [isSaving, run] = useBusy()
  // Undefined on the create tab even if a choice was made on the other one, so save and canSubmit
  // follow the visible tab.
  const updated = tab === 'update' ? setups.find(({ id }) => id === choice?.id) : undefined

  useEffect(() => {
    // The fields are reset on opening, not on closing, so the dialog doesn't change while it fades
    // out. A failed save never closes it, and the input therefore survives.
    if (!open) return
    setTab('create')
    setName('')
    setChoice(undefined)
  }, [open])

  async function save(): Promise<void> {
    // An update passes the whole saved setup, with its id and insertedAt; a new one has just a
    // fresh id and the name.
    await saveSetup(updated ?? { id: crypto.randomUUID(), name })
    await refresh()
    onClose()
  }

  // Saving needs at least one window, plus a non-empty name or a setup still found in the list,
  // depending on the tab.
  return (
    <ArrangementDialog
      open={open}
      onClose={onClose}
      heading={
        <>
          {count === 0 && (
            <Obstacle lead="Can't save setup:">
              You need to open at least one stream to save a setup
            </Obstacle>
          )}
          <Tabs variant="fullWidth" value={tab} onChange={(_event, chosen) => setTab(chosen)}>
            <Tab value="create" label="Create new setup" />
            <Tab value="update" label="Update existing setup" />
          </Tabs>
        </>
      }
      action="Save setup"
      canSubmit={Boolean(count && (tab === 'create' ? name : updated)) && !isSaving}
      onSubmit={() => void run(save, (error) => console.error("Couldn't save the setup", error))}
    >
      <Typography>
        {/* The line keeps its height while the windows are being counted. */}
        {count === undefined
          ? '\u00A0'
          : `Your current setup contains ${countOf(count, 'window')}.`}
      </Typography>
      {tab === 'create' ? (
        <TextField
          autoFocus
          fullWidth
          label="Setup name"
          placeholder="Give your setup a name"
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
      ) : (
        <SetupPicker
          setups={setups}
          value={choice}
          onChange={setChoice}
          TextFieldProps={{ autoFocus: true, label: 'Find existing setup to update' }}
        />
      )}
    </ArrangementDialog>
  )
}

export function OpenSetupDialog(props: OpenSetupDialogProps) {
  const { open, onClose, onOpenLegacyLayoutClick, contentId, streams, sessionInfo } = props
  const { setups } = useSavedSetups(open)
  const [choice, setChoice] = useState<PickerOption<string>>()
  // Options hold only an id and a title, while restoring needs the whole setup. A choice no longer
  // in the list gives undefined and disables the button.
  const setup = setups?.find(({ id }) => id === choice?.id)

  useEffect(() => {
    if (open) setChoice(undefined)
  }, [open])

  function restore(): void {
    if (!setup) return
    trackFeature('setups.open', { value: setup.windows.length, f1tv_content_id: contentId })
    // The dialog closes without waiting for the windows, so a failure arrives after it has gone
    // and is only logged.
    window.f1rv.setupManager
      .restoreSetup(setup, { f1: { sessionInfo }, f1tv: { contentId, streams } })
      .catch((error) => console.error("Couldn't open the setup", error))
    onClose()
  }

  // onClose isn't called here; the parent decides how this dialog gives way to the layout one.
  function openLegacyLayout(): void {
    trackFeature('setups.open_legacy_layout_click')
    onOpenLegacyLayoutClick()
  }

  return (
    <ArrangementDialog
      open={open}
      onClose={onClose}
      heading={
        <Stack
          direction="row"
          sx={{ pr: 2, alignItems: 'center', justifyContent: 'space-between' }}
        >
          <DialogTitle>Open setup</DialogTitle>
          <Button size="small" onClick={openLegacyLayout}>
            Open legacy layout
          </Button>
        </Stack>
      }
      action="Open setup"
      canSubmit={setup !== undefined}
      onSubmit={restore}
    >
      {setups?.length === 0 && <NoSetupsAlert />}
      <SetupPicker
        setups={setups ?? []}
        value={choice}
        onChange={setChoice}
        TextFieldProps={{ autoFocus: true, label: 'Select a setup to open' }}
      />
    </ArrangementDialog>
  )
}

/**
 * Explains an empty list of setups: people with layouts are pointed to the legacy button, the
 * others get the obstacle.
 */
function NoSetupsAlert() {
  const { layouts } = useSavedLayouts(true)
  // Nothing is shown until the layouts are known, or the obstacle could flash up before the hint.
  if (!layouts) return null

  const link = <ExternalLink href={shortLink('/setups')}>Read more about setups</ExternalLink>
  return layouts.length > 0 ? (
    <Alert severity="info">
      <b>Setups</b>: setups are the new way to save and restore your layouts. You can use the button
      "Open legacy layout" to open your old layouts, and save them as setups. Setups also supports
      saving live timing windows. {link}
    </Alert>
  ) : (
    <Obstacle lead="Can't open setup:">
      You don't have any setups saved, open a few players and save it as a setup first. {link}
    </Obstacle>
  )
}

/** Reads the list afresh, since another window may have saved meanwhile. */
async function saveSetup(base: Pick<Setup, 'id' | 'name'> & Partial<Setup>): Promise<void> {
  const bridge = window.f1rv.setupManager
  const snapshot = await bridge.getSetup()
  // Dropping the entry with the same id makes this an update; a new random id matches nothing, so
  // the list only grows.
  const others = (await bridge.getSetups()).filter(({ id }) => id !== base.id)
  const now = new Date().toISOString()
  // An update keeps its first saving time, and a new setup gets the same time for both dates.
  const insertedAt = base.insertedAt ?? now
  // The order of the spreads matters. The snapshot follows base so that the current windows
  // replace the old ones, and updatedAt comes last so that the old date in base doesn't win. The
  // written setup ends up last in the list.
  await bridge.writeSetups([...others, { ...base, insertedAt, ...snapshot, updatedAt: now }])
}
