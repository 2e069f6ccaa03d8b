import { clamp } from '../../../../shared/numbers.ts'

export interface MarkerLabel {
  readonly key: string
  readonly text: string
  /** The centre, in pixels. */
  readonly x: number
}

/** Row 0 lies under the ticks, row 1 above them. */
export type PlacedLabel = MarkerLabel & { readonly row: number }

/**
 * Packs the labels of the corner markers into two rows. When they crowd, they are nudged to the
 * right, then lose their "T", and only then are some left out.
 */
export function layOutMarkerLabels(labels: readonly MarkerLabel[], width: number): PlacedLabel[] {
  const shortened = labels.map((label) => ({ ...label, text: label.text.replace(/^T(?=\d)/, '') }))
  let best: PlacedLabel[] = []
  for (const texts of [labels, shortened]) {
    for (const mayNudge of [false, true]) {
      const placed = pack(texts, width, mayNudge)
      if (placed.length === labels.length) return placed
      if (placed.length > best.length) best = placed
    }
  }
  return best
}

function pack(labels: readonly MarkerLabel[], width: number, mayNudge: boolean): PlacedLabel[] {
  const rowEnds = [-Infinity, -Infinity]
  const halfWidthOf = ({ text }: MarkerLabel) => 3 + 3.2 * text.length
  const inside = labels.map((label) => {
    const half = halfWidthOf(label)
    return { ...label, x: clamp(label.x, half, width - half) }
  })

  const placed: PlacedLabel[] = []
  for (const label of inside.sort((a, b) => a.x - b.x)) {
    const half = halfWidthOf(label)
    const left = label.x - half
    const free = rowEnds.filter((end) => end <= left)
    const end = free.length > 0 ? Math.max(...free) : Math.min(...rowEnds)
    const shift = Math.max(0, end - left)
    const allowance = mayNudge ? Math.min(half / 2, width - (label.x + half)) : 0
    if (shift > 0 && shift > allowance) continue

    const row = rowEnds.indexOf(end)
    rowEnds[row] = label.x + shift + half
    placed.push({ ...label, x: label.x + shift, row })
  }
  return placed
}
