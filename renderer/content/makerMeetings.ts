import useSWR, { type SWRConfiguration } from 'swr'
import {
  getMeetingPath,
  getSeasonPath,
  type MeetingDocument,
  readMeetingDocument,
  readSeasonMeetings,
  type SeasonMeeting,
} from '../../shared/maker/meetings.ts'
import { getSessionPath, readSyncData } from '../../shared/maker/sessionDocument.ts'
import { isUsableId } from '../../shared/pathSegment.ts'
import { isRecord } from '../../shared/records.ts'
import { request } from '../../shared/request.ts'
import { pollEvery } from '../main_window/kit/polling.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'

type Key = number | string

export function useSeasonMeetings(season: Key | undefined): readonly SeasonMeeting[] {
  const path = isUsableId(season) && getSeasonPath(season)
  return useMakerDocument(path, readSeasonMeetings, pollEvery(300_000)).data ?? []
}

export function useMeetingDocument(meetingKey: Key | undefined): MeetingDocument | undefined {
  const path = isUsableId(meetingKey) && getMeetingPath(meetingKey)
  return useMakerDocument(path, readMeetingDocument, pollEvery(60_000)).data
}

export function useSessionDocument(meetingKey: Key | undefined, sessionKey: Key | undefined) {
  const path =
    isUsableId(meetingKey) && isUsableId(sessionKey) && getSessionPath(meetingKey, sessionKey)
  return useMakerDocument(path, (body) => (isRecord(body) ? readSyncData(body) : undefined))
}

/**
 * Sends no request without a path. An error response also has a JSON body, which lacks every field, and
 * the pages can do without each of them. Only 429 and 5xx count as failures, so that the cache keeps the
 * document that it has and retries.
 */
function useMakerDocument<Document>(
  path: string | false,
  read: (body: unknown) => Document,
  schedule?: SWRConfiguration,
) {
  const { f1rvAPIEndpoint } = useConfig().config
  return useSWR(
    path ? { path, f1rvAPIEndpoint } : null,
    (key) =>
      request(new URL(key.path, key.f1rvAPIEndpoint), {}, async (response) => {
        if (response.status === 429 || response.status >= 500) {
          throw new Error(`The service answered with status ${response.status}`)
        }
        return read(await response.json())
      }),
    schedule,
  )
}
