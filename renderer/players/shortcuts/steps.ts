/*
 * Works out how far one key press goes: in playback speed, volume, seconds, frames or target
 * latency. Apart from moveByFrames, which seeks the video, these are pure functions that take the
 * current value or the event's modifiers and return the new value or the size of the step. Callers
 * add the direction and apply the result.
 */
import { Decimal } from 'decimal.js'
import { clamp } from '../../../shared/numbers.ts'
import { DriverHeaderMode, SessionKind } from '../../../shared/players/records.ts'
import { FRAMES_PER_SECOND } from '../../../shared/players/syncTime.ts'
import type { PlayerHandle } from '../latency/liveLatency.ts'

/**
 * Must stay in ascending order: stepPlaybackSpeed takes the first higher or the last lower entry
 * as the neighbour.
 */
export const PLAYBACK_SPEEDS: readonly number[] = [
  0.1, 0.25, 0.5, 0.75, 1, 1.25, 1.5, 1.75, 2, 2.25, 2.5, 3,
]

export const NEXT_HEADER_MODE = {
  [DriverHeaderMode.OBC_LIVE_TIMING]: DriverHeaderMode.DRIVER_HEADER,
  [DriverHeaderMode.DRIVER_HEADER]: DriverHeaderMode.NONE,
  [DriverHeaderMode.NONE]: DriverHeaderMode.OBC_LIVE_TIMING,
}

const SPEED_TOLERANCE = 0.000001

type Modifiers = Pick<KeyboardEvent, 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>

/** The next listed speed, also from a rate that lies between two. */
export function stepPlaybackSpeed(
  rate: number,
  direction: 1 | -1,
  speeds = PLAYBACK_SPEEDS,
): number {
  // From 1.1, up gives 1.25 and down gives 1. At 3 nothing is higher, so the rate stays at 3. The
  // tolerance keeps a rate that is a hair off a listed speed from stepping onto that same speed.
  return direction > 0
    ? (speeds.find((speed) => speed > rate + SPEED_TOLERANCE) ?? Math.max(...speeds))
    : (speeds.findLast((speed) => speed < rate - SPEED_TOLERANCE) ?? Math.min(...speeds))
}

export function keyboardVolumeStep(isShiftHeld: boolean): number {
  return isShiftHeld ? 0.1 : 0.05
}

/** Volumes are fractions here: 1 is 100 %. */
export function stepVolume(volume: number, delta: number, maximum = 1): number {
  // Rounding to whole percents keeps binary remainders from adding up over many steps. A step past
  // an end stops there: 0.03 less 0.05 gives 0.
  return clamp(Math.round((volume + delta) * 100) / 100, 0, maximum)
}

export function getSeekStepSeconds({ shiftKey, altKey }: Modifiers): number {
  if (shiftKey) return 30
  return altKey ? 1 : 10
}

export function getFrameCount({ altKey, shiftKey, metaKey, ctrlKey }: Modifiers): number {
  if (altKey) return 25
  if (shiftKey) return 10
  return metaKey || ctrlKey ? 5 : 1
}

/**
 * The bound combinations carry at most one modifier, so the order of these checks decides only
 * when several are held.
 */
export function getLatencyStepSeconds({ metaKey, ctrlKey, shiftKey, altKey }: Modifiers): number {
  if (metaKey || ctrlKey) return 0.5
  if (shiftKey) return 0.1
  return altKey ? 0.02 : 1
}

/** The time `count` frames on from the nearest frame. In binary fractions, a step could land on the same one. */
export function stepFrames(
  timeSeconds: number,
  count: number,
  frameRate: number,
  rounding: Decimal.Rounding = Decimal.ROUND_HALF_DOWN,
): number {
  const frameSeconds = new Decimal(1).dividedBy(frameRate).toDecimalPlaces(20)
  return new Decimal(timeSeconds)
    .dividedBy(frameSeconds)
    .toDecimalPlaces(0, rounding)
    .plus(count)
    .times(frameSeconds)
    .toNumber()
}

export function moveByFrames({ player, video }: PlayerHandle, count: number): void {
  const playing = player.getVariantTracks().find(({ active }) => active)
  // `||` also replaces a frame rate of 0, by which stepFrames couldn't divide.
  const frameRate = playing?.frameRate || FRAMES_PER_SECOND
  const from = video.currentTime
  const to = stepFrames(from, count, frameRate)
  console.debug(`[player] Stepping at ${frameRate} fps from ${from} s to ${to} s`)
  video.currentTime = to
}

/** Races have a longer build-up than other sessions. */
export function guessSessionStartSeconds(kind: SessionKind | undefined): number {
  return kind === SessionKind.RACE || kind === SessionKind.SPRINT ? 420 : 300
}
