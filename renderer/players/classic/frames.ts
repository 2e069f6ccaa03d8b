import { Decimal } from 'decimal.js'
import { stepFrames } from '../shortcuts/steps.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'

/** From exactly between two frames, a step back starts at the earlier and any other at the later. */
export function getFrameTarget(position: number, count: number, frameRate: number): number {
  const rounding = count < 0 ? Decimal.ROUND_HALF_DOWN : Decimal.ROUND_HALF_UP
  return stepFrames(position, count, frameRate, rounding)
}

/** Moves a recording by whole frames; a count of 0 snaps it to the nearest one. */
export function moveByFrames(engine: SdkPlayer, count: number): void {
  if (engine.isLive()) return
  engine.seek(getFrameTarget(engine.getCurrentTime(), count, engine.getFrameRate()))
}
