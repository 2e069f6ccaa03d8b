/*
 * Captures where the open players stand, so that the offsets between feeds can be kept. Both
 * captures read all players through `readPlayers`, which also picks the international feed as the
 * reference, and both copy JSON to the clipboard before they write any file. One stores every
 * player with its distance from the reference, in a file named after the session; the other
 * patches the reference's position into a file shared by all sessions.
 */
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { invariant } from '../../../shared/invariant.ts'
import type { PlaybackData } from '../../../shared/players/records.ts'
import { MAIN_FEED_TITLE } from '../../../shared/players/syncStreams.ts'
import { countriesById } from '../../components/countries/countries.ts'

const UNKNOWN = 'xx'

/** Copies every open player's record with `diff`, its seconds behind the international feed. */
export async function captureSyncOffsets(
  details: F1TVContentContainer | undefined,
  writesFile: boolean,
): Promise<void> {
  const { players, reference } = await readPlayers()
  const text = JSON.stringify(
    players.map((player) => ({
      ...player,
      diff: getSecondsBehind(player.playbackData, reference.playbackData),
    })),
  )
  await window.f1rv.utils.copyToClipboard(text)
  if (!writesFile) return

  const { year, emfAttributes } = details?.metadata ?? {}
  const { meetingKey, sessionKey } = reference.streamData
  const country = countriesById(emfAttributes?.MeetingCountryKey)?.isoCode2?.toLowerCase()
  const slug = getSessionSlug(emfAttributes?.Global_Title ?? '')
  // The parts come from the streaming service, and none of them may lead out of the folder.
  const name = [year, meetingKey, sessionKey, country ?? UNKNOWN, slug].join('_')
  await window.f1rv.utils.writeFile(`syncs/${name.replace(/[^\w-]/g, '-')}.json`, text)
}

/** Copies where the international feed stands, under the key of its session. */
export async function captureSessionStart(writesFile: boolean): Promise<void> {
  const { streamData, playbackData } = (await readPlayers()).reference
  const capture = { [streamData.sessionKey || UNKNOWN]: playbackData }
  await window.f1rv.utils.copyToClipboard(JSON.stringify(capture))
  if (writesFile) await window.f1rv.utils.patchJSON('syncs/session_start_times.json', capture)
}

/**
 * Rejects if no open player shows the international feed, so neither capture copies or writes
 * anything without a reference.
 */
async function readPlayers() {
  const players = await window.f1rv.layouts.getPlayerState()
  const reference = players.find(({ streamData }) => streamData?.title === MAIN_FEED_TITLE)
  invariant(reference, 'INTERNATIONAL player not found')
  return { players, reference }
}

/**
 * Positive when `own` is behind. If `own` starts at 10:00:00 and stands at 103 s, and the
 * reference starts at 10:00:05 and stands at 100 s, the result is 5 + 100 - 103 = 2. Unless both
 * starts are known, only the positions are compared.
 */
function getSecondsBehind(own: PlaybackData = {}, reference: PlaybackData = {}): number {
  const startsApartMs =
    own.startTimestamp && reference.startTimestamp
      ? reference.startTimestamp.getTime() - own.startTimestamp.getTime()
      : 0
  return startsApartMs / 1000 + (reference.currentTime ?? 0) - (own.currentTime ?? 0)
}

/**
 * Goes by the end of the title, so "Practice 2" gives "fp2". A title that matches nothing, even an
 * empty one, gives "race".
 */
function getSessionSlug(title: string): string {
  const practice = /(?:Practice |FP)([1-3])$/.exec(title)
  if (practice) return `fp${practice[1]}`
  if (title.endsWith('Shootout')) return 'ss'
  if (title.endsWith('Qualifying')) return 'quali'
  return title.endsWith('Sprint Race') ? 'sprint' : 'race'
}
