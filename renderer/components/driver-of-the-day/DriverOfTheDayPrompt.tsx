/*
 * Shows a small alert about the current poll and, on request, a dialog with the poll itself.
 * `usePoll` supplies the poll, and `useNudge` decides whether an alert is due, waits for the delay
 * of the role, records it in the config and takes it away again. Opening the dialog dismisses the
 * alert. Without a poll nothing is drawn.
 */
import Close from '@mui/icons-material/Close'
import EmojiEventsTwoTone from '@mui/icons-material/EmojiEventsTwoTone'
import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogTitle from '@mui/material/DialogTitle'
import IconButton from '@mui/material/IconButton'
import { useEffect, useEffectEvent, useState } from 'react'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { PollStateLabel, PollView } from './PollView.tsx'
import type { DotdPromptRole } from './promptRole.ts'
import { type CurrentPoll, usePoll } from './usePoll.ts'

interface DriverOfTheDayPromptProps {
  readonly role: DotdPromptRole
  /**
   * Gets true when the dialog appears, and false when it closes or the component unmounts.
   */
  readonly onDialogOpenChange?: (isOpen: boolean) => void
}

/** Each is shown once for a poll, which its setting remembers for all windows. */
const NUDGES = {
  vote: {
    shownKey: 'dotdShownVotePrompts',
    text: 'Who is your Driver of the Day?',
    action: 'Vote',
  },
  winner: {
    shownKey: 'dotdShownWinnerPrompts',
    text: 'The Driver of the Day has been chosen',
    action: 'Reveal',
  },
} as const

type Nudge = (typeof NUDGES)[keyof typeof NUDGES]

/** With both feeds open, the international one gets there first and the other stays quiet. */
const NUDGE_DELAY_MS: Readonly<Record<DotdPromptRole, number>> = {
  international: 0,
  'f1-live': 3000,
}

const NUDGE_STYLE = { position: 'absolute', top: 48, right: 12, ml: 1.5, zIndex: 'fab' } as const

/** Lies over a player: invites to vote when the poll opens, and to see the winner when there is one. */
export function DriverOfTheDayPrompt({ role, onDialogOpenChange }: DriverOfTheDayPromptProps) {
  const current = usePoll()
  const { poll } = current
  const [nudge, dismiss] = useNudge(current, role)
  const [isOpen, setIsOpen] = useState(false)
  // The dialog is drawn only with a poll, so losing the poll must count as closed even while
  // `isOpen` is true.
  const isShown = isOpen && Boolean(poll)

  // An effect event calls the latest callback without being a dependency, so a new function from
  // the parent doesn't report a false close and open.
  const reportOpen = useEffectEvent((open: boolean) => onDialogOpenChange?.(open))
  useEffect(() => {
    if (!isShown) return
    reportOpen(true)
    return () => reportOpen(false)
  }, [isShown])

  function openDialog(): void {
    dismiss()
    setIsOpen(true)
  }

  if (!poll) return null
  return (
    <>
      {nudge && (
        <Alert
          severity="info"
          icon={<EmojiEventsTwoTone />}
          sx={NUDGE_STYLE}
          action={
            <>
              <Button size="small" onClick={openDialog}>
                {nudge.action}
              </Button>
              <CloseButton onClick={dismiss} />
            </>
          }
        >
          {nudge.text}
        </Alert>
      )}
      <Dialog
        open={isOpen}
        onClose={() => setIsOpen(false)}
        // Space and the arrows would also steer the player.
        onKeyDown={(event) => event.stopPropagation()}
        fullWidth
        maxWidth={poll.winner ? 'sm' : 'md'}
        slotProps={{ paper: { sx: { m: 1.5, maxHeight: 'calc(100% - 24px)' } } }}
      >
        <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: 1.5, px: 2, py: 1 }}>
          Driver of the Day
          <PollStateLabel poll={poll} />
          <CloseButton onClick={() => setIsOpen(false)} />
        </DialogTitle>
        <PollView {...current} poll={poll} />
      </Dialog>
    </>
  )
}

function CloseButton({ onClick }: { onClick: () => void }) {
  return (
    <IconButton size="small" aria-label="Close" onClick={onClick} sx={{ ml: 'auto' }}>
      <Close fontSize="small" />
    </IconButton>
  )
}

/**
 * Returns the nudge to show, if there is one, and a function that dismisses it.
 */
function useNudge({ poll, votedFor }: CurrentPoll, role: DotdPromptRole) {
  const { config, updateConfig } = useConfig()
  // Kept apart from `untaken`, which turns undefined as soon as the config records the nudge;
  // without this state the alert would vanish at once.
  const [taken, setTaken] = useState<Nudge>()
  const wantsVote = poll?.state === 'open' && !votedFor
  // A winner comes before voting. A user who has voted gets no nudge until there is a winner.
  const due = poll?.winner ? NUDGES.winner : wantsVote ? NUDGES.vote : undefined
  const pollId = poll?.id ?? ''
  const untaken = due && !config[due.shownKey].includes(pollId) ? due : undefined

  const take = useEffectEvent((nudge: Nudge) => {
    setTaken(nudge)
    // Builds on the newest list, so ids stored meanwhile are kept, and the set prevents
    // duplicates.
    void updateConfig((newest) => ({
      [nudge.shownKey]: [...new Set([...newest[nudge.shownKey], pollId])],
    }))
  })
  // If another window records the poll during the delay, `untaken` becomes undefined and the
  // cleanup cancels the timer. That is how the 3000 ms role stays quiet.
  useEffect(() => {
    if (!untaken) return
    const timer = setTimeout(() => take(untaken), NUDGE_DELAY_MS[role])
    return () => clearTimeout(timer)
  }, [untaken, role])

  // A changed duration restarts the countdown from zero.
  useEffect(() => {
    if (!taken) return
    const timer = setTimeout(() => setTaken(undefined), config.dotdNudgeAutoDismissMs)
    return () => clearTimeout(timer)
  }, [taken, config.dotdNudgeAutoDismissMs])

  // Comparing with `due` drops an outdated alert at once, such as the invitation to vote after the
  // user has voted or a winner is known.
  return [taken === due ? taken : undefined, () => setTaken(undefined)] as const
}
