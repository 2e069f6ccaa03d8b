/*
 * Works out where the session begins in a replay and tells whether the video is still before that
 * point. The sync data is fetched for replays only, and `getSessionStartTime` turns it into a
 * position in this stream by taking off the stream's offset and a pre-roll. That one number feeds
 * both the `isBehind` state, kept up to date by the video's events, and the skip itself.
 */
import { useEffect, useState } from 'react'
import useSWR from 'swr'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { SessionKind, type StreamData } from '../../../shared/players/records.ts'
import {
  getOffsetDiff,
  type OffsetSettings,
  parseSeconds,
} from '../../../shared/players/syncOffsets.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import type { OpenPlayerInstance } from '../engine/playerInstance.ts'

/** Closer to the start than this, a skip isn't worth offering. */
const BEHIND_SECONDS = 5

/**
 * A seek and a newly loaded source can move the position without normal playback, so `timeupdate`
 * isn't the only event heard.
 */
const POSITION_EVENTS = ['timeupdate', 'seeked', 'loadedmetadata'] as const

const RACE_PRE_ROLL_SECONDS = 60
const QUALIFYING_PRE_ROLL_SECONDS = 30

/**
 * Consulted only when the sync data has no `session_info`. A kind that isn't listed gets the
 * race's pre-roll, so practice needs its explicit 0.
 */
const PRE_ROLL_SECONDS: Readonly<Partial<Record<SessionKind, number>>> = {
  [SessionKind.PRACTICE_1]: 0,
  [SessionKind.PRACTICE_2]: 0,
  [SessionKind.PRACTICE_3]: 0,
  [SessionKind.QUALIFYING]: QUALIFYING_PRE_ROLL_SECONDS,
  [SessionKind.SPRINT_SHOOTOUT]: QUALIFYING_PRE_ROLL_SECONDS,
}

export interface SessionStart {
  /** Where a skip lands, in seconds of the stream; absent while the start is unknown. */
  readonly playheadTime?: number
  readonly isBehind: boolean
  readonly skipToSessionStart: () => void
}

/** Finds the start of the session in a replay, so that the user can skip the build-up. */
export function useSessionStart(
  instance: OpenPlayerInstance | null,
  streamData: StreamData | undefined,
  contentSubtype: string | undefined,
): SessionStart {
  const { config } = useConfig()
  const { meetingKey, sessionKey } = streamData ?? {}
  const isReplay = contentSubtype?.toUpperCase() === 'REPLAY'
  // With a null key SWR fetches nothing, so a live page or one without both keys leaves `syncData`
  // undefined.
  const { data: syncData } = useSWR(
    isReplay && meetingKey && sessionKey ? ['session-start', meetingKey, sessionKey] : null,
    ([, meeting, session]) => window.f1rv.syncManager.getSyncData(meeting, session),
    { revalidateOnFocus: false, revalidateOnReconnect: false, shouldRetryOnError: false },
  )
  const playheadTime = syncData && streamData && getSessionStartTime(syncData, streamData, config)

  const [isBehind, setIsBehind] = useState(false)
  useEffect(() => {
    if (!instance || playheadTime === undefined) return setIsBehind(false)
    const { video } = instance
    // With a start at 600 s this is true up to, but not including, 595 s.
    const update = () => setIsBehind(video.currentTime < playheadTime - BEHIND_SECONDS)
    const listening = new AbortController()
    for (const type of POSITION_EVENTS) {
      video.addEventListener(type, update, { signal: listening.signal })
    }
    // A paused video may fire none of these events, so the first value is worked out at once.
    update()
    return () => listening.abort()
  }, [instance, playheadTime])

  function skipToSessionStart(): void {
    if (!instance || playheadTime === undefined || instance.player.isDynamic()) return
    instance.video.currentTime = playheadTime
  }

  return { playheadTime, isBehind, skipToSessionStart }
}

export function getSessionStartTime(
  syncData: SyncData,
  streamData: StreamData,
  settings: OffsetSettings,
): number | undefined {
  const sessionStart = parseSeconds(syncData.session_start) ?? 0
  // A start without a value became 0 above, and 0 or less means that it is unknown.
  if (sessionStart <= 0) return undefined
  const offset = getOffsetDiff(syncData, streamData, settings) ?? 0
  // A start of 3600 s, an offset of 120 s and a pre-roll of 60 s give 3420 s. The result is never
  // below 0, even if the stream begins after the start.
  return Math.max(0, sessionStart - offset - sessionPreRoll(syncData, streamData))
}

/** How many seconds before the start a skip lands, so that the cars are seen lining up. */
function sessionPreRoll({ session_info }: SyncData, { sessionType }: StreamData): number {
  if (!session_info) {
    return PRE_ROLL_SECONDS[sessionType ?? SessionKind.UNKNOWN] ?? RACE_PRE_ROLL_SECONDS
  }
  const { Name, Type } = session_info
  // The name is tested before the type is compared with `Race`, so a sprint qualifying gets 30 s
  // whatever its type.
  if (Name === 'Sprint Qualifying' || Type === 'Qualifying') return QUALIFYING_PRE_ROLL_SECONDS
  return Type === 'Race' ? RACE_PRE_ROLL_SECONDS : 0
}
