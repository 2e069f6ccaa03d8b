// The one module that knows the poll service's protocol, which docs/radio-and-poll.md describes.

import { withDeadline } from '../../../shared/deadline.ts'
import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { isRecord, parseJson } from '../../../shared/records.ts'

export interface Poll {
  readonly id: string
  /** Names the race. */
  readonly title: string
  /**
   * Derived from the list that `readPoll` checks against, so the type and the check can't drift
   * apart.
   */
  readonly state: (typeof POLL_STATES)[number]
  readonly season?: number
  /** The sport's key of the race's country. */
  readonly countryKey?: number
  /**
   * Holds the options that could be read, and may therefore be shorter than the service's list, or
   * empty.
   */
  readonly options: readonly PollOption[]
  /** Absent until the votes have been counted. */
  readonly winner?: { readonly option: PollOption; readonly percent?: number }
}

export interface PollOption {
  readonly id: string
  readonly name: string
  /**
   * Empty when the service sends no code.
   */
  readonly tla: string
  readonly teamName?: string
  readonly pictureUrl?: string
}

const POLL_STATES = ['upcoming', 'open', 'closed'] as const
const TIMEOUT_MS = 10_000

/** Resolves with `null` while there is no poll. */
export async function fetchCurrentPoll(baseUrl: string): Promise<Poll | null> {
  // 404 is the service's way to say that there is no poll, so it is let through here. Any other
  // failing status throws inside `request`.
  const { status, body } = await request(baseUrl, '/polls/current', undefined, 404)
  return status === 404 ? null : readPoll(body)
}

/** Resolves with the id under which this installation votes. */
export async function registerDevice(baseUrl: string): Promise<string> {
  // The empty object is there to make this a POST: `request` sends a GET when nothing is posted.
  const { body } = await request(baseUrl, '/devices', {})
  if (typeof body.id !== 'string') throw new Error('The poll service gave no device id')
  return body.id
}

export async function sendVote(
  baseUrl: string,
  pollId: string,
  vote: { readonly deviceId: string; readonly optionId: string },
): Promise<void> {
  // The answer's body is ignored. A refused vote shows as a rejected promise that carries the
  // service's own message, if it gave one.
  await request(baseUrl, `/polls/${encodePathSegment(pollId)}/votes`, vote)
}

function request(baseUrl: string, path: string, posted?: object, toleratedStatus?: number) {
  // Reading the body happens inside the deadline too, so an answer that stalls halfway counts
  // against the same ten seconds.
  return withDeadline(TIMEOUT_MS, async (signal) => {
    // Slashes at the end of the base are cut because each path begins with one.
    const response = await fetch(baseUrl.replace(/\/+$/, '') + path, {
      signal,
      ...(posted && {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(posted),
      }),
    }).catch((cause) => {
      // This covers a fetch that fails outright. An error status doesn't reject a fetch, and is
      // dealt with below.
      throw new Error("The poll service can't be reached", { cause })
    })
    // The body is read before the status is judged, since a refusal may explain itself in `error`.
    // Anything but an object becomes an empty record, so callers can look up fields without
    // checking.
    const json = parseJson(await response.text())
    const body = isRecord(json) ? json : {}
    const { ok, status } = response
    if (ok || status === toleratedStatus) return { status, body }
    throw new Error(text(body.error) ?? `The poll service answered ${status}`)
  })
}

function readPoll(body: Record<string, unknown>): Poll {
  const id = text(body.id)
  // A state that isn't in the list gives `undefined`, and the whole poll is then rejected.
  const state = POLL_STATES.find((known) => known === body.state)
  if (!id || !state || !Array.isArray(body.options)) {
    throw new Error("The poll service's answer couldn't be read")
  }
  // One unreadable option doesn't spoil the poll: of three entries, one of them nameless, two
  // remain.
  const options = body.options.flatMap(readOption)
  // A winner sent before the poll is closed is disregarded. The empty record stands for "none":
  // its `optionId` is `undefined`, which equals no option's id.
  const winner = state === 'closed' && isRecord(body.winner) ? body.winner : {}
  // A winner that isn't among the readable options is treated as absent, so the poll goes on
  // showing as a ballot.
  const option = options.find((one) => one.id === winner.optionId)
  return {
    id,
    state,
    options,
    title: text(body.title) ?? '',
    season: number(body.season),
    countryKey: number(body.countryKey),
    winner: option && { option, percent: number(winner.percent) },
  }
}

function readOption(value: unknown): PollOption | [] {
  const fields = isRecord(value) ? value : {}
  const [id, name] = [text(fields.id), text(fields.name)]
  // The empty array makes `flatMap` drop the entry. An empty id or name counts as missing.
  if (!id || !name) return []
  const [teamName, pictureUrl] = [text(fields.teamName), text(fields.pictureUrl)]
  return { id, name, tla: text(fields.tla) ?? '', teamName, pictureUrl }
}

/**
 * A value of the wrong type counts as absent, not as an error. An empty string passes, so callers
 * that need content check for it themselves.
 */
function text(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined
}

function number(value: unknown): number | undefined {
  return typeof value === 'number' ? value : undefined
}
