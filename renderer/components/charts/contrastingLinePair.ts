import { darken, lighten, type PaletteMode } from '@mui/material/styles'
import { colorDistance } from '../../main_window/kit/contrast.ts'

const MIN_DISTANCE = 0.1

/** Two line colours that can be told apart. For team mates, the reference's changes. */
export function contrastingLinePair(comparison: string, reference: string, mode: PaletteMode) {
  if (!areAlike(comparison, reference)) return { comparison, reference }

  const [lighter, darker] = [lighten(reference, 0.42), darken(reference, 0.35)]
  const [preferred, opposite] = mode === 'dark' ? [lighter, darker] : [darker, lighter]
  // A colour that is nearly white already can't get much lighter.
  return { comparison, reference: areAlike(preferred, reference) ? opposite : preferred }
}

function areAlike(a: string, b: string): boolean {
  return (colorDistance(a, b) ?? MIN_DISTANCE) < MIN_DISTANCE
}
