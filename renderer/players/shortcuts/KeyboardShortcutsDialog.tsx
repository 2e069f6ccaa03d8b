/*
 * Draws the list of keyboard shortcuts for one player in a modal dialog. The rows come from
 * getShortcutHelp, which has already picked the shortcuts of the player's engine and turned key
 * names into labels, so the components only lay out groups, lines and key caps. Nothing is stored
 * here: the caller owns `open` and learns through `onClose` that the user wants the dialog gone.
 */
import Box from '@mui/material/Box'
import Dialog from '@mui/material/Dialog'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import Typography from '@mui/material/Typography'
import { Fragment } from 'react'
import type { PlayerType } from '../../../shared/config/enumerations.ts'
import { KeyboardKey } from '../../main_window/kit/KeyboardKey.tsx'
import { getShortcutHelp, type ShortcutHelpRow } from './shortcutHelp.ts'

interface KeyboardShortcutsDialogProps {
  player: PlayerType
  open: boolean
  onClose: () => void
}

export function KeyboardShortcutsDialog({ player, open, onClose }: KeyboardShortcutsDialogProps) {
  return (
    <Dialog open={open} onClose={onClose} fullWidth maxWidth="sm">
      <DialogTitle>Keyboard shortcuts</DialogTitle>
      <DialogContent dividers sx={{ pt: 0 }}>
        <ShortcutList player={player} />
      </DialogContent>
    </Dialog>
  )
}

function ShortcutList({ player }: { player: PlayerType }) {
  // The platform decides how modifier keys are named. Groups without a shortcut for this engine
  // are already dropped, so no heading stands above an empty section.
  return getShortcutHelp(player, window.f1rv.platform).map(({ group, shortcuts }) => (
    <section key={group}>
      <Typography component="h3" variant="overline" color="textSecondary" sx={{ mt: 1.5 }}>
        {group}
      </Typography>
      {shortcuts.map((shortcut) => (
        <ShortcutLine key={shortcut.id} {...shortcut} />
      ))}
    </section>
  ))
}

/**
 * The outer list of `combos` holds alternatives, the inner one keys pressed together: [['Shift',
 * 'Space']] gives two key caps side by side, and a second entry would follow after "or".
 */
function ShortcutLine({ combos, description, detail }: ShortcutHelpRow) {
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: '140px 1fr', alignItems: 'center', py: 0.25 }}>
      <Box
        sx={{
          display: 'flex',
          flexWrap: 'wrap',
          alignItems: 'center',
          columnGap: 0.5,
          fontSize: 13,
        }}
      >
        {combos.map((labels, index) => (
          <Fragment key={labels.join()}>
            {index > 0 && <span>or</span>}
            {labels.map((label) => (
              <KeyboardKey key={label}>{label}</KeyboardKey>
            ))}
          </Fragment>
        ))}
      </Box>
      <div>
        <Typography variant="body2">{description}</Typography>
        {detail && (
          <Typography component="p" variant="caption" color="textSecondary">
            {detail}
          </Typography>
        )}
      </div>
    </Box>
  )
}
