/*
 * Shows a poll as a ballot until it has a winner, and from then on as the winner's card. The
 * ballot keeps the picked option and the last failure as its own state, while the vote already
 * cast and the function that casts one come in as props. A press on an option only picks it; the
 * footer's button then hands the picked id to `vote`, and an error from there ends up in the
 * footer's alert. Once `votedFor` is set, the options are locked and the button is gone.
 */
import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import ButtonBase from '@mui/material/ButtonBase'
import { styled } from '@mui/material/styles'
import { useState } from 'react'
import { errorMessage } from '../../../shared/errors.ts'
import { Label, LabelColor } from '../../main_window/kit/Label.tsx'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { DriverAvatar } from '../drivers/DriverAvatar.tsx'
import { resolveTeamColor } from '../timing/teamColor.ts'
import type { Poll, PollOption } from './pollService.ts'
import type { CurrentPoll } from './usePoll.ts'
import { WinnerCard } from './WinnerCard.tsx'

interface PollViewProps extends Pick<CurrentPoll, 'votedFor' | 'vote'> {
  readonly poll: Poll
}

/**
 * Every state that a poll can have needs an entry, because the label and the footer both index
 * this table with `poll.state`. The footer shows `hint` only as long as no vote is known.
 */
const STATES = {
  upcoming: { label: 'Opens soon', color: LabelColor.INFO, hint: 'Voting opens during the race.' },
  open: { label: 'Voting open', color: LabelColor.SUCCESS, hint: 'You have one vote.' },
  closed: { label: 'Closed', color: LabelColor.DEFAULT, hint: 'The votes are being counted.' },
} as const

const Options = styled('div')({
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, minmax(200px, 1fr))',
  gap: 8,
  padding: 16,
})

/**
 * The ring around the chosen option hangs on the `aria-pressed` attribute that the ballot sets. It
 * is a shadow rather than a thicker border, so picking an option doesn't shift the layout.
 */
const Option = styled(ButtonBase)(({ theme: { palette } }) => ({
  justifyContent: 'start',
  gap: 12,
  padding: 10,
  border: `1px solid ${palette.divider}`,
  borderRadius: 10,
  textAlign: 'left',
  // The footer lies over the end of the list, and would hide an option that gets the focus there.
  scrollMarginBottom: 72,
  '&:hover, &.Mui-focusVisible': { borderColor: palette.text.secondary },
  '&[aria-pressed=true]': { boxShadow: `0 0 0 2px ${palette.primary.main}` },
  '& b': { display: 'block', fontFamily: DISPLAY_FONT, fontSize: 15 },
  '& small': { color: palette.text.secondary, fontSize: 12 },
}))

const Footer = styled('footer')(({ theme: { palette } }) => ({
  position: 'sticky',
  bottom: 0,
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  justifyContent: 'space-between',
  gap: 8,
  marginTop: 'auto',
  padding: '10px 16px',
  borderTop: `1px solid ${palette.divider}`,
  backgroundColor: palette.background.paper,
}))

export function PollStateLabel({ poll }: { poll: Poll }) {
  const { label, color } = STATES[poll.state]
  return <Label color={color}>{label}</Label>
}

/** The winner once there is one, and until then the ballot. */
export function PollView(props: PollViewProps) {
  const { winner, title, season, countryKey, id } = props.poll
  // The id as key gives each poll a fresh ballot. Without it, the pick and the failure of one poll
  // would carry over to the next.
  if (!winner) return <Ballot key={id} {...props} />
  // Only these four props go on, since the card puts whatever it gets besides `forScreenshot` into
  // its share spec.
  return <WinnerCard {...{ title, season, countryKey, winner }} />
}

function Ballot({ poll, votedFor, vote }: PollViewProps) {
  const { colorCustomizations } = useConfig().config
  const [picked, setPicked] = useState<PollOption>()
  const [failure, setFailure] = useState<string>()
  const [isSending, run] = useBusy()
  // An open poll with no known vote is the one case that allows voting. An upcoming or closed poll
  // locks the options even if nothing was voted for.
  const mayVote = poll.state === 'open' && !votedFor

  function send(): void {
    if (!picked) return
    // Takes away the alert of an earlier attempt before the next one starts.
    setFailure(undefined)
    void run(
      () => vote(picked.id),
      (error) => setFailure(errorMessage(error)),
    )
  }

  // The vote that was cast outranks the local pick: with B voted for and A picked, B is the one
  // marked as pressed. With neither, no option is marked.
  return (
    <>
      <Options>
        {poll.options.map((option) => (
          <Option
            key={option.id}
            aria-pressed={option.id === (votedFor ?? picked)?.id}
            disabled={!mayVote || isSending}
            onClick={() => setPicked(option)}
          >
            <DriverAvatar
              tla={option.tla}
              season={poll.season}
              color={resolveTeamColor({ teamName: option.teamName, colorCustomizations })}
              fallbackUrl={option.pictureUrl}
              size={56}
            />
            <span>
              <b>{option.name}</b>
              <small>{option.teamName}</small>
            </span>
          </Option>
        ))}
      </Options>
      <Footer>
        {failure && (
          <Alert severity="error" sx={{ width: '100%' }}>
            Your vote wasn't counted: {failure}
          </Alert>
        )}
        <span role="status">
          {votedFor ? `You voted for ${votedFor.name}.` : STATES[poll.state].hint}
        </span>
        {mayVote && (
          <Button variant="contained" disabled={!picked} loading={isSending} onClick={send}>
            {picked ? `Vote for ${picked.name}` : 'Pick a driver'}
          </Button>
        )}
      </Footer>
    </>
  )
}
