/*
 * Turns a request for a track's header or numbered segment into MP4 bytes. Both functions ask the
 * clip store by a key, handing over a recipe for making the clip, and then take out the part they
 * need. Segments are copied with their own decode time, so one clip serves every round of the
 * loop.
 */
import type { Feed } from './feeds.ts'
import { FRAMES_PER_SECOND, LOOP_SECONDS, SEGMENT_SECONDS } from './loop.ts'
import type { ClipStore } from './media/clipStore.ts'
import { type Clip, moveFragment } from './media/fragments.ts'
import {
  SOUND_LEAD_FRAGMENTS,
  SOUND_LOOP_SECONDS,
  writePictureHeaderRecipe,
  writePictureRecipe,
  writeSoundRecipe,
} from './media/recipes.ts'
import { PICTURE_TIME_SCALE, type PictureTrack, SAMPLE_RATE, type SoundTrack } from './tracks.ts'

type MediaTrack = PictureTrack | SoundTrack

export async function getHeader(clips: ClipStore, track: MediaTrack): Promise<Buffer> {
  const clip =
    track.type === 'sound'
      ? getSound(clips, track)
      : clips.get(track.name, () => writePictureHeaderRecipe(track))
  return (await clip).header
}

/** The piece of the track's loop that falls on `segment`, with that segment's decode time. */
export async function getSegment(
  clips: ClipStore,
  feed: Feed,
  track: MediaTrack,
  segment: number,
  offsetFrames: number,
): Promise<Buffer> {
  const second = segment * SEGMENT_SECONDS
  if (track.type === 'sound') {
    // With two-second segments, segment 7 starts at second 14, which is 4 into the ten-second
    // loop, so the index is 1 + 4 / 2 = 3.
    const index = SOUND_LEAD_FRAGMENTS + (second % SOUND_LOOP_SECONDS) / SEGMENT_SECONDS
    return moveFragment(pick(await getSound(clips, track), index), second * SAMPLE_RATE)
  }

  const loopFrames = LOOP_SECONDS * FRAMES_PER_SECOND
  // Offsets can be negative and % keeps the sign, so a whole loop is added first; otherwise
  // segment 0 could get a negative frame.
  const frameOfLoop = (second * FRAMES_PER_SECOND + offsetFrames + loopFrames) % loopFrames
  const clip = await clips.get(`${feed.channelId}/${track.name}/${frameOfLoop}`, () =>
    writePictureRecipe(feed.look, track, frameOfLoop),
  )
  return moveFragment(pick(clip, 0), second * PICTURE_TIME_SCALE)
}

/** All feeds share a language's sound. */
function getSound(clips: ClipStore, track: SoundTrack): Promise<Clip> {
  return clips.get(track.name, () => writeSoundRecipe(track.name))
}

function pick({ fragments }: Clip, index: number): Buffer {
  const fragment = fragments[index]
  if (!fragment) throw new Error(`ffmpeg made only ${fragments.length} fragments`)
  return fragment
}
