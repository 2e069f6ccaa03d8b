import { FRAMES_PER_SECOND, SEGMENT_SECONDS } from '../loop.ts'
import {
  type Language,
  PICTURE_TIME_SCALE,
  type PictureTrack,
  SAMPLE_RATE,
  SOUND_BANDWIDTH,
} from '../tracks.ts'
import { FONT_DIRECTORY, type Recipe } from './ffmpeg.ts'
import { type Look, writeBackdropScript, writeMotionScript } from './picture.ts'

export const SOUND_LOOP_SECONDS = 10
/** The encoder's first fragment fades in; the loop is cut from behind it, so it joins without a click. */
export const SOUND_LEAD_FRAGMENTS = 1

const FRAMES_PER_SEGMENT = SEGMENT_SECONDS * FRAMES_PER_SECOND

const FRAGMENTED_MP4 = options({
  f: 'mp4',
  movflags: 'empty_moov+default_base_moof',
  frag_duration: SEGMENT_SECONDS * 1e6,
})

const H264 = options({
  'c:v': 'libx264',
  'profile:v': 'baseline',
  level: '3.1',
  preset: 'veryfast',
  tune: 'zerolatency',
  qp: 31,
  threads: 1,
  // "stitchable" makes the header independent of the picture, so that one serves every segment.
  // The others spare the search for motion, of which there is little.
  x264opts: 'stitchable=1:scenecut=0:me=dia:subme=1:partitions=none',
  // The matrix that ffmpeg draws with; left to guess, a browser shifts the teams' colours.
  colorspace: 'smpte170m',
  color_primaries: 'bt709',
  color_trc: 'bt709',
  r: FRAMES_PER_SECOND,
  video_track_timescale: PICTURE_TIME_SCALE,
})

// Expressions of the time `t` that repeat after SOUND_LOOP_SECONDS.
const ENGINE = '0.02*sin(2*PI*110*t+60*sin(2*PI*t/10))+0.01*sin(2*PI*220*t+120*sin(2*PI*t/10))'
const noise = (seed: number) => `0.06*(mod(43758.5453*sin(n*${seed}2.9898),1)-0.5)`
const chime = (hertz: number) => `0.12*sin(2*PI*${hertz}*t)*exp(-4*mod(t,5))`

/** Each language chimes at a pitch of its own; the radio speaks for two seconds out of ten. */
const VOICES: Readonly<Record<Language, string>> = {
  eng: chime(440),
  deu: chime(494),
  fra: chime(554),
  spa: chime(587),
  nld: chime(659),
  por: chime(740),
  fx: '0',
  teamradio: '0.4*lt(mod(t,10),2)*sin(2*PI*700*t+30*sin(2*PI*3*t))*abs(sin(2*PI*2*t))',
}

/** One segment of a feed's picture. Each is made alone, so a player never waits for a whole loop. */
export function writePictureRecipe(look: Look, track: PictureTrack, firstFrame: number): Recipe {
  const filters = [
    blankFrame(track),
    `ass=backdrop.ass:fontsdir=${FONT_DIRECTORY}`,
    `loop=${FRAMES_PER_SEGMENT - 1}:1`,
    // Without the rounding, two frames of a segment would get the time of the frame before.
    `setpts=round(N/${FRAMES_PER_SECOND}/TB)`,
    `ass=motion.ass:fontsdir=${FONT_DIRECTORY}`,
  ]
  return {
    args: ['-filter_complex', filters.join(','), ...H264, ...FRAGMENTED_MP4],
    files: {
      'backdrop.ass': writeBackdropScript(look),
      'motion.ass': writeMotionScript(firstFrame),
    },
  }
}

/** A single frame, made for its header, which all feeds share. */
export function writePictureHeaderRecipe(track: PictureTrack): Recipe {
  return { args: ['-filter_complex', blankFrame(track), ...H264, ...FRAGMENTED_MP4] }
}

export function writeSoundRecipe(language: Language): Recipe {
  const seconds = SOUND_LEAD_FRAGMENTS * SEGMENT_SECONDS + SOUND_LOOP_SECONDS + 1
  const mono = `${ENGINE}+${VOICES[language]}`
  // The radio gate tells speech from noise by the channels' correlation. All other sounds are mono.
  const channels =
    language === 'teamradio' ? [1, 2].map((seed) => `${mono}+${noise(seed)}`) : [mono]
  const sound = options({
    filter_complex: `aevalsrc='${channels.join('|')}':s=8000:d=${seconds}`,
    'c:a': 'aac',
    aac_coder: 'fast',
    'b:a': SOUND_BANDWIDTH,
    ar: SAMPLE_RATE,
    ac: 2,
  })
  return { args: [...sound, ...FRAGMENTED_MP4] }
}

function blankFrame({ width, height }: PictureTrack): string {
  return `color=s=${width}x${height}:r=${FRAMES_PER_SECOND}:d=${1 / FRAMES_PER_SECOND},format=yuv420p`
}

function options(values: Readonly<Record<string, string | number>>): string[] {
  return Object.entries(values).flatMap(([name, value]) => [`-${name}`, String(value)])
}
