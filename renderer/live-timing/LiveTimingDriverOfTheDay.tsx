/*
 * Shows the current Driver of the Day poll in a panel, or a message that tells why there is none.
 * CurrentPoll chooses what to draw from the result of usePoll, and NoPoll gives the three messages
 * the same look.
 */
import EmojiEventsTwoTone from '@mui/icons-material/EmojiEventsTwoTone'
import { PollStateLabel, PollView } from '../components/driver-of-the-day/PollView.tsx'
import { usePoll } from '../components/driver-of-the-day/usePoll.ts'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { LoadingIndicator } from '../main_window/kit/LoadingIndicator.tsx'
import { useSetupWindowState } from '../main_window/kit/useSetupWindowState.ts'
import { PanelSurface, PanelTitle } from './panels/PanelWindow.tsx'

const TITLE = 'Driver of the Day'

/** Unlike the other panels, this one needs no timing. */
export function LiveTimingDriverOfTheDay() {
  useSetupWindowState('f1.live-timing.driver-of-the-day')
  return (
    <PanelSurface title={TITLE}>
      <CurrentPoll />
    </PanelSurface>
  )
}

function CurrentPoll() {
  const current = usePoll()
  const { isSetUp, poll, error } = current
  // A poll at hand comes before the other checks, so an error that arrives beside it doesn't
  // replace it on screen.
  if (poll) {
    return (
      <>
        <PanelTitle title={TITLE} subtitle={poll.title}>
          <PollStateLabel poll={poll} />
        </PanelTitle>
        <PollView {...current} poll={poll} />
      </>
    )
  }
  if (!isSetUp) {
    return (
      <NoPoll
        title="No poll service is set up"
        reason='Enter the address of one as "Poll API base URL" in the debug settings.'
      />
    )
  }
  // This comes before the check for null, so that a failed load isn't reported as a race without a
  // poll.
  if (error) {
    return (
      <NoPoll
        title="The poll couldn't be loaded"
        reason={`${error.message}. Ravelton keeps trying.`}
      />
    )
  }
  // Only null means that there is no poll; undefined falls through to the loading indicator.
  if (poll === null)
    return <NoPoll title="No poll right now" reason="There is one for each race." />
  return <LoadingIndicator />
}

function NoPoll({ title, reason }: { title: string; reason: string }) {
  return (
    <EmptyState
      icon={<EmojiEventsTwoTone color="warning" fontSize="large" />}
      title={title}
      description={reason}
      containerProps={{ sx: { flex: 1 } }}
    />
  )
}
