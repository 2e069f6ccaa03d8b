/*
 * Shows the transcribed team radio of a live session, holding each message back until the playhead
 * reaches it. The outer component works out the session key, collects the session's rows through
 * useTranscriptions and hands them to the inner list, which filters them by time and by driver.
 * Collecting goes on apart from showing, so rows can arrive well before they are due.
 */
import SubtitlesTwoTone from '@mui/icons-material/SubtitlesTwoTone'
import { memo } from 'react'
import { getCurrentTime, type SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { RadioFeedStatus } from '../../../shared/liveTiming/engineProtocol.ts'
import { seasonFromSessionInfo } from '../../../shared/liveTiming/sessionInfo.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { spokenTs, type TranscriptionRow } from '../../../shared/liveTiming/transcriptions.ts'
import { driverCode, driverName } from '../../components/drivers/driverNames.ts'
import { TranscriptionItem } from '../../components/drivers/TranscriptionItem.tsx'
import { useClockReading } from '../../components/timing/useClockReading.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { FilterMenu } from '../../main_window/kit/FilterMenu.tsx'
import { Label, LabelColor } from '../../main_window/kit/Label.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'
import { useF1LiveTiming } from '../hooks/useF1LiveTiming.ts'
import { PanelHeader, PanelWindow } from '../panels/PanelWindow.tsx'
import { useDriverColor } from '../panels/panelDrivers.tsx'
import { useTranscriptions } from './useTranscriptions.ts'

interface TranscriptionsProps {
  readonly state: F1LiveTimingState
  readonly clock: SeriesClock | undefined
  /**
   * Has to run from the earliest to the latest, because the search for the newest row that is due
   * goes backwards from the end.
   */
  readonly rows: readonly TranscriptionRow[]
  readonly status: RadioFeedStatus
}

const TITLE = 'Radio transcriptions'
/**
 * One constant serves both the subscription and the frame, so that the two can't drift apart, and
 * it keeps the same identity between renders.
 */
const TOPICS = ['DriverList', 'SessionInfo'] as const

export function LiveTimingRadioTranscriptions() {
  useSetupWindowState('f1.live-timing.radio-transcriptions')
  // The subscription stands outside the frame, so that it lasts while the frame shows a notice.
  const { state, clock } = useF1LiveTiming(TOPICS, undefined, true)
  // In a replay the key stays undefined, which both keeps useTranscriptions from subscribing and
  // makes the frame show its notice. While there is no clock yet, the session counts as live as
  // soon as its key is known.
  const sessionKey = clock?.mode === 'replay' ? undefined : state.SessionInfo?.Key?.toString()
  const transcriptions = useTranscriptions(sessionKey)

  return (
    <PanelWindow
      title={TITLE}
      topics={TOPICS}
      isEmpty={() => sessionKey === undefined}
      empty={{
        Icon: SubtitlesTwoTone,
        title: 'No live session',
        reason: 'Team radio is transcribed during live sessions only.',
      }}
    >
      {(shown) => <Transcriptions state={shown} clock={clock} {...transcriptions} />}
    </PanelWindow>
  )
}

/**
 * Skips rendering while the state, clock, rows and status are the same objects. The movement of
 * the playhead changes none of them, so it has to come in through useClockReading.
 */
const Transcriptions = memo(function Transcriptions(props: TranscriptionsProps) {
  const { state, clock, rows, status } = props
  const { config, updateConfig } = useConfig()
  // The choice lives in the config and the menu writes it back there, so there is no local copy to
  // keep in step.
  const chosen = config.f1DriverRadioTranscriptionsFilterDriverNumbers
  const colorOf = useDriverColor(state.DriverList)
  const codeOf = (number: string) => driverCode(state.DriverList?.[number], number)
  // The test is for an empty name as well as a missing one; either way the driver's code is shown
  // instead.
  const nameOf = (number: string) => driverName(state.DriverList?.[number]) || codeOf(number)

  // The service is ahead of the picture by the whole delay.
  const reachedTs = useClockReading(() => {
    // Without a clock the playhead counts as 0, which holds back every row spoken later than that.
    const playheadTs = (clock && getCurrentTime(clock)) ?? 0
    // Reads the time of the newest row that is due, not the playhead itself, so the value changes
    // only when another row becomes due. With rows spoken at 100, 200 and 300 and the playhead at
    // 250 it is 200, and it stays 200 until the playhead gets to 300.
    const newest = rows.findLast((row) => spokenTs(row) <= playheadTs)
    return newest ? spokenTs(newest) : 0
  })
  // The time filter compares with the reading above, so rows spoken at the same moment appear
  // together. An empty choice of drivers lets all of them pass.
  const shown = rows
    .filter((row) => spokenTs(row) <= reachedTs)
    .filter((row) => chosen.length === 0 || chosen.includes(String(row.driver_number)))

  return (
    <>
      <PanelHeader title={TITLE} state={state}>
        <Label
          color={status.connected ? LabelColor.SUCCESS : LabelColor.WARNING}
          title={status.error}
        >
          {status.connected ? 'Connected' : 'Not connected'}
        </Label>
        <FilterMenu
          title="Filter drivers"
          showAllLabel="Show all drivers"
          options={Object.keys(state.DriverList ?? {}).filter((key) => /^\d+$/.test(key))}
          chosen={chosen}
          getLabel={nameOf}
          onChange={(numbers) =>
            updateConfig({ f1DriverRadioTranscriptionsFilterDriverNumbers: numbers })
          }
        />
      </PanelHeader>
      {shown.length === 0 && (
        <EmptyState
          icon={<SubtitlesTwoTone color="warning" fontSize="large" />}
          title={chosen.length > 0 ? 'Nothing from the chosen drivers yet' : 'Nothing said yet'}
          description="Messages appear here as the picture reaches them, from when this window was opened."
          containerProps={{ sx: { flex: 1, minHeight: 0 } }}
        />
      )}
      <ul aria-label="Transcriptions" style={{ margin: 0, padding: 0 }}>
        {shown.toReversed().map((row) => {
          // The rows carry the number in another form than the keys of DriverList and the chosen
          // drivers, which are strings.
          const number = String(row.driver_number)
          return (
            <TranscriptionItem
              key={row.rowKey}
              tla={codeOf(number)}
              name={nameOf(number)}
              color={colorOf(number)}
              season={seasonFromSessionInfo(state.SessionInfo)}
              timestamp={row.player_ts}
              text={row.transcription}
            />
          )
        })}
      </ul>
    </>
  )
})
