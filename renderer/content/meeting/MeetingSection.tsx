/*
 * Draws the header of the meeting that a page is about, with the schedule below it, and on the
 * home page the buttons that step through the season. The step hook turns the page's meeting and
 * the season's list into a target meeting and click handlers. Once there is a target, its own page
 * is loaded and takes the place of the given one for both header and schedule.
 */
import ChevronLeft from '@mui/icons-material/ChevronLeft'
import ChevronRight from '@mui/icons-material/ChevronRight'
import Today from '@mui/icons-material/Today'
import IconButton, { type IconButtonProps } from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import type { F1TVPageContent } from '../../../shared/f1tv/contentModel.ts'
import { clamp } from '../../../shared/numbers.ts'
import { usePageContent } from '../catalogue.ts'
import { isSameKey } from '../items.ts'
import { useSeasonMeetings } from '../makerMeetings.ts'
import { MeetingHeader, MeetingHeaderPlaceholder } from './meetingHeaders.tsx'
import { findMeetingContainer, getMeetingKey, getSchedule } from './schedule.ts'
import { WeekendSchedule } from './WeekendSchedule.tsx'

interface MeetingSectionProps {
  data: F1TVPageContent
  /** Only the home page steps through the season, and can start with its schedule closed. */
  isHomePage: boolean
}

export function MeetingSection({ data, isHomePage }: MeetingSectionProps) {
  const { target, steps } = useSeasonSteps(data, isHomePage)
  const targetPage = usePageContent(target?.meeting_data?.f1tv_page_id).data

  // While another meeting loads, the last schedule stays, so that the page doesn't jump.
  const arrivedPage = target ? targetPage : data
  const [displayedPage, setDisplayedPage] = useState(data)
  // React repeats a render at once when state is set during it, so the old schedule is never drawn
  // beside a page that has arrived. The comparison ends the repetition.
  if (arrivedPage && arrivedPage !== displayedPage) setDisplayedPage(arrivedPage)

  // Stays undefined while the target's page loads, which selects the placeholder header below.
  const meeting = arrivedPage && findMeetingContainer(arrivedPage)
  // With a target, the section has to stay even without a meeting container, or the buttons that
  // lead back would vanish.
  if (!meeting && !target) return null
  const schedule = getSchedule(displayedPage)

  return (
    <>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 2, my: 0.5 }}>
        {meeting ? (
          <MeetingHeader data={meeting} />
        ) : (
          <MeetingHeaderPlaceholder meeting={target?.meeting_data} />
        )}
        {steps && (
          <Stack direction="row">
            {steps.back && (
              <StepButton title="Back to current Grand Prix" onClick={steps.back}>
                <Today />
              </StepButton>
            )}
            <StepButton title="Previous Grand Prix" onClick={steps.previous}>
              <ChevronLeft />
            </StepButton>
            <StepButton title="Next Grand Prix" onClick={steps.next}>
              <ChevronRight />
            </StepButton>
          </Stack>
        )}
      </Stack>
      {schedule && <WeekendSchedule schedule={schedule} isHomePage={isHomePage} />}
    </>
  )
}

/** The meeting that the user has stepped to, if any, and the steps that are possible from there. */
function useSeasonSteps(page: F1TVPageContent, isHomePage: boolean) {
  const current = findMeetingContainer(page)
  const currentKey = getMeetingKey(current)
  const meetings = useSeasonMeetings(isHomePage ? current?.metadata?.season : undefined)
  // The offset counts from the page's own meeting, and `fromKey` tells which meeting that was.
  // When the page moves on to another meeting, the steps start again from zero.
  const [{ fromKey, offset }, setStepped] = useState({ fromKey: currentKey, offset: 0 })
  if (fromKey !== currentKey) setStepped({ fromKey: currentKey, offset: 0 })

  // Gives -1 while the list is empty, which it also is outside the home page. Then there is
  // neither a target nor any button.
  const origin = meetings.findIndex(({ meeting_key }) => isSameKey(meeting_key, currentKey))
  const last = meetings.length - 1
  if (origin < 0 || last < 1) return {}

  // With the origin at 10 and an offset of 2, this is 12. The list is polled and may come back
  // shorter, so the position is kept inside it.
  const position = clamp(origin + offset, 0, last)
  // Beyond either end `meetings[next]` is undefined, so no handler is made and the button is
  // disabled. The same goes for a step to the current position, which hides the way back at the
  // origin.
  const stepTo = (next: number) =>
    next !== position && meetings[next]
      ? () => setStepped({ fromKey, offset: next - origin })
      : undefined
  return {
    target: position === origin ? undefined : meetings[position],
    steps: { back: stepTo(origin), previous: stepTo(position - 1), next: stepTo(position + 1) },
  }
}

function StepButton({ title, ...props }: IconButtonProps & { title: string }) {
  return (
    <Tooltip title={title} describeChild disableInteractive>
      {/* A disabled button gives the tooltip no events. */}
      <span>
        <IconButton aria-label={title} disabled={!props.onClick} {...props} />
      </span>
    </Tooltip>
  )
}
