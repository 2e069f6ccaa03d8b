/*
 * Shows a schedule as a collapsible panel with one tab for each series and one line for each
 * session of the selected tab. What the lines share is gathered here once and handed down: the
 * live items of the home page, the meeting document, the time and the debug toggle. The selected
 * tab is remembered by name, so it survives new data that reorders the tabs.
 */
import CalendarMonth from '@mui/icons-material/CalendarMonth'
import Divider from '@mui/material/Divider'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { useEffect, useState } from 'react'
import type { F1TVTopContainer } from '../../../shared/f1tv/contentModel.ts'
import { PAGE_HOMEPAGE } from '../../../shared/f1tv/pageIds.ts'
import { DebugTree } from '../../main_window/kit/DebugTree.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useKeyToggle } from '../../main_window/kit/useKeyToggle.ts'
import { CollapsiblePanel } from '../CollapsiblePanel.tsx'
import { usePageContent } from '../catalogue.ts'
import { getContentId, includesItem, isLiveItem, withListKeys } from '../items.ts'
import { LineList, Tile } from '../lines.tsx'
import { useMeetingDocument } from '../makerMeetings.ts'
import { ScheduleSessionRow } from './ScheduleSessionRow.tsx'
import { getMeetingKey, getScheduleTabs } from './schedule.ts'

/**
 * The lines can lag behind the real time by up to this long.
 */
const CLOCK_STEP_MS = 10_000

interface WeekendScheduleProps {
  schedule: F1TVTopContainer
  isHomePage: boolean
}

/** The meeting's sessions by series. Draws nothing for a schedule without any. */
export function WeekendSchedule({ schedule, isHomePage }: WeekendScheduleProps) {
  const { config } = useConfig()
  // Empty until the home page has loaded, so no session counts as listed live before that.
  const liveItems = usePageContent(PAGE_HOMEPAGE).data?.videoContainers.filter(isLiveItem) ?? []
  const meetingData = useMeetingDocument(getMeetingKey(schedule.meeting))
  const now = useSteppingClock()
  const showsRawData = useKeyToggle('shift+d')
  const [chosenName, setChosenName] = useState<string>()

  const tabs = getScheduleTabs(schedule, config.scheduleDefaultTab)
  // A name that the new schedule lacks, as after a step to a meeting without that series, falls
  // back to the first tab.
  const selected = tabs.find(({ name }) => name === chosenName) ?? tabs[0]
  // All hooks have to run above this return.
  if (!selected) return null
  // Storing the fallback keeps the tab selected when later data or another favourite series puts a
  // different tab first. The next render finds equal names, so this doesn't loop.
  if (selected.name !== chosenName) setChosenName(selected.name)

  return (
    <>
      <CollapsiblePanel
        icon={
          <Tile>
            <CalendarMonth fontSize="small" />
          </Tile>
        }
        title="Weekend Schedule"
        openByDefault={!(isHomePage && config.homepageScheduleDefaultCollapsed)}
      >
        <Tabs
          value={selected.name}
          onChange={(_event, name) => setChosenName(name)}
          variant="scrollable"
          textColor="inherit"
          indicatorColor="secondary"
        >
          {tabs.map(({ name }) => (
            <Tab key={name} value={name} label={name} sx={{ fontWeight: 700 }} />
          ))}
        </Tabs>
        <Divider />
        <LineList>
          {withListKeys(selected.events, getContentId).map(({ key, item }) => (
            <ScheduleSessionRow
              key={key}
              event={item}
              now={now}
              isLive={includesItem(liveItems, item)}
              debug={showsRawData && config.environment === 'development'}
              meetingData={meetingData}
            />
          ))}
        </LineList>
      </CollapsiblePanel>
      {showsRawData && <DebugTree data={schedule} />}
    </>
  )
}

function useSteppingClock(): number {
  // Passed uncalled, so React reads the clock for the first render only.
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), CLOCK_STEP_MS)
    // Stops the timer when the schedule goes away.
    return () => clearInterval(timer)
  }, [])
  return now
}
