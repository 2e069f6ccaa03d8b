import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { inflateRawSync } from 'node:zlib'
import type { Topic } from '../session/feed/messages.ts'
import { itemAt } from '../session/lists.ts'
import { fileNameOf } from './recording.ts'

/** A folder of archive files from elsewhere, which the archive serves as a recorded session. */
export interface ImportedRecording {
  /** Below "/static/"; ends with "/". */
  readonly path: string
  readonly circuitKey: string | undefined
  /** Resolves to `undefined` for a file that the folder lacks. */
  getFile(topic: Topic): Promise<Buffer | undefined>
  /** Resolves to `undefined` without a clean lap of positions. */
  getCircuit(): Promise<object | undefined>
}

interface Line<Data> {
  /** Since the beginning of the recording. */
  readonly atMs: number
  readonly data: Data
}

interface SessionInfo {
  readonly Path?: string
  readonly Meeting?: { readonly Circuit?: { readonly Key?: number; readonly ShortName?: string } }
}

interface TimingLine {
  readonly LastLapTime?: { readonly Value?: string }
  readonly Sectors?: Record<string, { Segments?: Record<string, { Status?: number }> }>
}

type TimingLines = readonly Line<{ Lines?: Record<string, TimingLine> }>[]

interface PositionFrame {
  readonly Timestamp: string
  readonly Entries: Record<string, { readonly X: number; readonly Y: number } | undefined>
}

interface Lap {
  readonly car: string
  readonly fromMs: number
  readonly toMs: number
}

interface PathPoint {
  readonly atMs: number
  readonly x: number
  readonly y: number
}

const LONGEST_GAP_MS = 1500
/** The end of a lap's last mini-sector is reported about when its time is. */
const LINE_TOLERANCE_MS = 1000

export async function importRecording(folder: string): Promise<ImportedRecording> {
  const getFile = (topic: Topic) => readFile(join(folder, fileNameOf(topic))).catch(() => undefined)
  const info = readLines<SessionInfo>(await getFile('SessionInfo')).find(({ data }) => data.Path)
  if (!info?.data.Path) throw new Error(`${folder} has no SessionInfo.jsonStream with a path.`)
  const { Key: key, ShortName: name } = info.data.Meeting?.Circuit ?? {}

  async function describeCircuit() {
    const timing: TimingLines = readLines(await getFile('TimingData'))
    const frames = readPositions(readLines(await getFile('Position.z')))
    // The fastest laps are the cleanest: no pit lane, and no excursion.
    for (const lap of findLaps(timing).sort((a, b) => a.toMs - a.fromMs - (b.toMs - b.fromMs))) {
      const path = traceLap(frames, lap)
      if (!path) continue
      return {
        circuit: { key, name },
        trackPath: { x: path.map(({ x }) => x), y: path.map(({ y }) => y) },
        features: { corners: [], sectors: measureSectors(timing, lap, path) },
      }
    }
    return undefined
  }

  let circuit: Promise<object | undefined> | undefined
  return {
    path: info.data.Path,
    circuitKey: key?.toString(),
    getFile,
    getCircuit: () => (circuit ??= describeCircuit()),
  }
}

function readLines<Data>(file: Buffer | undefined): Line<Data>[] {
  const lines = String(file ?? '').matchAll(/^\uFEFF?(\d+:\d\d:\d\d\.\d+)(.+)$/gm)
  return Array.from(lines, ([, time = '', json = '']) => ({
    atMs: readDuration(time),
    data: JSON.parse(json),
  }))
}

function readDuration(text: string): number {
  return 1000 * text.split(':').reduce((seconds, part) => seconds * 60 + Number(part), 0)
}

/** Frames carry the time of day; the message that was least late ties that to the recording's time. */
function readPositions(lines: readonly Line<string>[]): Line<PositionFrame>[] {
  let offsetMs = Infinity
  const frames = lines.flatMap(({ atMs, data }): PositionFrame[] => {
    const { Position = [] } = JSON.parse(String(inflateRawSync(Buffer.from(data, 'base64'))))
    for (const { Timestamp } of Position)
      offsetMs = Math.min(offsetMs, atMs - Date.parse(Timestamp))
    return Position
  })
  return frames.map((data) => ({ atMs: Date.parse(data.Timestamp) + offsetMs, data }))
}

function findLaps(timing: TimingLines): Lap[] {
  return timing.flatMap(({ atMs, data }) =>
    Object.entries(data.Lines ?? {}).flatMap(([car, line]) => {
      const time = line.LastLapTime?.Value
      return time ? { car, fromMs: atMs - readDuration(time), toMs: atMs } : []
    }),
  )
}

/** Returns `undefined` if the lap's positions have a hole. */
function traceLap(frames: readonly Line<PositionFrame>[], { car, fromMs, toMs }: Lap) {
  const path = frames.flatMap(({ atMs, data }): PathPoint[] => {
    const place = atMs >= fromMs && atMs < toMs ? data.Entries[car] : undefined
    return place && (place.X || place.Y) ? [{ atMs, x: place.X, y: place.Y }] : []
  })
  const times = [fromMs, ...path.map(({ atMs }) => atMs), toMs]
  const hasHole = times.slice(1).some((atMs, index) => atMs - itemAt(times, index) > LONGEST_GAP_MS)
  return hasHole ? undefined : path
}

/** Where each mini-sector begins: where the car was as the one before was reported. */
function measureSectors(timing: TimingLines, { car, fromMs, toMs }: Lap, path: PathPoint[]) {
  const endsMs: number[][] = [[], [], []]
  for (const { atMs, data } of timing) {
    if (atMs < fromMs + LINE_TOLERANCE_MS || atMs > toMs + LINE_TOLERANCE_MS) continue
    for (const [sector, { Segments = {} }] of Object.entries(data.Lines?.[car]?.Sectors ?? {})) {
      for (const [segment, { Status }] of Object.entries(Segments)) {
        // The first mini-sector's end may show only in the clearing of the others.
        const ends = itemAt(endsMs, Status ? Number(sector) : 0)
        ends[Status ? Number(segment) : 0] ??= atMs
      }
    }
  }

  let startMs = fromMs
  return endsMs.map((ends) => ({
    segments: Array.from(ends, (endMs) => {
      const length = distanceUntil(path, startMs)
      startMs = Math.max(startMs, endMs ?? startMs)
      return { length }
    }),
  }))
}

function distanceUntil(path: readonly PathPoint[], untilMs: number): number {
  let distance = 0
  for (const [index, to] of path.slice(1).entries()) {
    const from = itemAt(path, index)
    const share = Math.min(1, (untilMs - from.atMs) / (to.atMs - from.atMs || 1))
    if (share <= 0) break
    distance += share * Math.hypot(to.x - from.x, to.y - from.y)
  }
  return Math.round(distance)
}
