/*
 * Serves the programme's grands prix as meetings and their broadcasts as session documents. A
 * document is worked out anew for each request from the broadcast's present state, and then the
 * saved changes are laid over it. Changes come from the PUT route, which needs the staff secret,
 * or from changeSessionDocument, and are held in memory by session key.
 */
import express, { type Router } from 'express'
import { requireFields } from '../frame/checks.ts'
import { Refusal } from '../frame/listen.ts'
import type { Broadcast, GrandPrix, Programme } from '../programme.ts'
import { FEED_LEAD_MS } from '../session/calendar.ts'
import { SESSION_START_SECONDS } from '../video/airing.ts'
import { FEEDS } from '../video/feeds.ts'
import { FRAMES_PER_SECOND } from '../video/loop.ts'
import { getOffsetFrames, getOffsetSeconds, LIVE_TIMING_OFFSET_SECONDS } from '../video/offsets.ts'

type SessionDocument = ReturnType<typeof describeSession>

const SESSION_TYPES = {
  practice: { code: 'fp1', name: 'Practice' },
  qualifying: { code: 'quali', name: 'Qualifying' },
  race: { code: 'race', name: 'Race' },
}

/** The real session that the troubleshooting page asks for, to see whether this service answers. */
const PROBED_SESSION = { meeting_key: '1258', session_key: '10022' }

export function serveMeetings(routes: Router, { grandsPrix }: Programme, staffSecret: string) {
  // Holds only the changed fields, so the others keep following the broadcast, for instance when
  // it goes from upcoming to running.
  const changes = new Map<number, Partial<SessionDocument>>()

  function requireGrandPrix(meetingKey: string): GrandPrix {
    // Keys are compared as text: "01912" does not find 1912.
    const grandPrix = grandsPrix.find(({ key }) => String(key) === meetingKey)
    if (!grandPrix) throw new Refusal(404, { error: 'Meeting not found' })
    return grandPrix
  }

  // The changes come last and win. A field that a change sets to undefined hides the computed
  // value too.
  function getSessions(grandPrix: GrandPrix): SessionDocument[] {
    return grandPrix.broadcasts.map((broadcast) => ({
      ...describeSession(grandPrix, broadcast),
      ...changes.get(broadcast.key),
    }))
  }

  function requireSession(params: Record<'meetingKey' | 'sessionKey', string>): SessionDocument {
    const sessions = getSessions(requireGrandPrix(params.meetingKey))
    const session = sessions.find(({ session_key }) => session_key === params.sessionKey)
    if (!session) throw new Refusal(404, { error: 'Session not found' })
    return session
  }

  function changeSessionDocument(sessionKey: number, change: Partial<SessionDocument>): void {
    // Merged with earlier changes, so a second change keeps the fields it does not name.
    changes.set(sessionKey, { ...changes.get(sessionKey), ...change })
  }

  routes.get('/api/v1/meetings/season/:season', (request, response) => {
    const meetings = grandsPrix.filter(({ season }) => String(season) === request.params.season)
    if (meetings.length === 0) throw new Refusal(404, { error: 'Season not found' })
    response.json({ meetings: meetings.map(describeMeeting) })
  })

  routes.get('/api/v1/meetings/:meetingKey', (request, response) => {
    const grandPrix = requireGrandPrix(request.params.meetingKey)
    // The overview of a meeting tells only whether there are offsets; a missing list and an empty
    // one both give false.
    const sessions = getSessions(grandPrix).map(({ sync_offsets, ...summary }) => ({
      ...summary,
      has_sync_offsets: Boolean(sync_offsets?.sync_offsets.length),
    }))
    response.json({ ...describeMeeting(grandPrix), sessions })
  })

  // Has to come before the general session route, which would otherwise take the request and look
  // for this meeting in the programme.
  routes.get(
    `/api/v1/meetings/${PROBED_SESSION.meeting_key}/sessions/${PROBED_SESSION.session_key}`,
    (_request, response) => {
      // Borrows the first session with offsets from the first grand prix and puts the probed keys
      // over its own. If there is none, the answer holds just the two keys.
      const synced = grandsPrix
        .slice(0, 1)
        .flatMap(getSessions)
        .find((one) => one.sync_offsets)
      response.json({ ...synced, ...PROBED_SESSION })
    },
  )

  routes
    .route('/api/v1/meetings/:meetingKey/sessions/:sessionKey')
    .get((request, response) => response.json(requireSession(request.params)))
    .put(express.json(), (request, response) => {
      // Checked before anything else, so without the secret the answer does not tell whether a
      // session exists.
      requireFields(request.body, { secret: staffSecret }, 401)
      const { sync_offsets, session_start, live_timing_sync_delay } = request.body
      if (!Array.isArray(sync_offsets)) throw new Refusal(400, { error: 'No list of offsets' })

      // Refuses an unknown session before anything is saved, and supplies the values that the
      // request left out. A delay of 0 counts as given and is saved as "0".
      const before = requireSession(request.params)
      changeSessionDocument(Number(before.session_key), {
        sync_offsets: { sync_offsets },
        session_start: session_start?.toString() ?? before.session_start,
        live_timing_sync_offset: String(live_timing_sync_delay ?? before.live_timing_sync_offset),
      })
      response.json(requireSession(request.params))
    })

  return { changeSessionDocument }
}

function describeMeeting({ key, name, season, country, pageId }: GrandPrix) {
  return {
    meeting_key: String(key),
    meeting_data: { name, season, country_name: country.name, f1tv_page_id: pageId },
  }
}

/**
 * The state decides which fields are filled. An upcoming session has neither path, start nor
 * offsets; a running one has a path and offsets, but no start; a recorded one with timing has a
 * start and a path. Offsets exist for the series "f1" alone. Undefined fields vanish from the
 * JSON.
 */
function describeSession(grandPrix: GrandPrix, broadcast: Broadcast) {
  const { key, kind, name, state, hasTiming, source } = broadcast
  const isArchived = hasTiming && state === 'recorded'
  const isTimed = broadcast.series === 'f1'
  const isSynced = isTimed && state !== 'upcoming'
  return {
    meeting_key: String(grandPrix.key),
    session_key: String(key),
    series: broadcast.series,
    session_type: SESSION_TYPES[kind].code,
    meeting_info: {
      Key: grandPrix.key,
      Name: grandPrix.name,
      OfficialName: grandPrix.officialName,
    },
    session_info: {
      Key: key,
      Name: name,
      Type: SESSION_TYPES[kind].name,
      Path: isArchived || state === 'running' ? source.path : undefined,
    },
    session_start: isArchived ? String(SESSION_START_SECONDS) : undefined,
    sync_offsets: isSynced ? { sync_offsets: describeOffsets(state === 'running') } : undefined,
    live_timing_sync_offset: String(LIVE_TIMING_OFFSET_SECONDS),
    live_timing_available: state === 'running',
    live_timing_availability_start: new Date(broadcast.startTs - FEED_LEAD_MS).toISOString(),
    live_timing_availability_end: new Date(broadcast.endTs).toISOString(),
    live_timing_archive_status: isArchived
      ? 'Complete'
      : state === 'running'
        ? 'Generating'
        : 'None',
  }
}

function describeOffsets(isLive: boolean): object[] {
  const feeds = FEEDS.map((feed) => {
    const { title, channelId, driver } = feed
    // Counted in frames, unlike the two diffs in seconds. With 100 and 160 frames,
    // diffToManifestV2 is 60 frames in seconds when live, and minus 60 when recorded.
    const [first, second] = [getOffsetFrames(feed, 1), getOffsetFrames(feed, 2)]
    return {
      streamData: { title, channelId, type: driver ? 'obc' : 'additional' },
      driverData: driver && {
        driverNumber: Number(driver.number),
        firstName: driver.firstName,
        lastName: driver.lastName,
        teamName: driver.team.name,
        tla: driver.tla,
      },
      diff: getOffsetSeconds(feed, 1),
      diffV2: getOffsetSeconds(feed, 2),
      // Staff measure it as version 2 minus version 1: in latencies when live, else in positions.
      diffToManifestV2: (isLive ? second - first : first - second) / FRAMES_PER_SECOND,
    }
  })
  // Found by its title; with the channel id -1 it would stand for live timing as well.
  const replayTiming = { streamData: { title: 'REPLAY_LIVE_TIMING', type: 'additional' }, diff: 0 }
  return [...feeds, replayTiming]
}
