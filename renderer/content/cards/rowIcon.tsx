/*
 * Picks the picture for the head of a row from the words in its label, with a general video icon
 * when nothing fits. A match gives either an icon, drawn on a tile, or a series, drawn as its
 * label.
 */
import AutoAwesome from '@mui/icons-material/AutoAwesome'
import Inventory2 from '@mui/icons-material/Inventory2'
import LiveTv from '@mui/icons-material/LiveTv'
import Mic from '@mui/icons-material/Mic'
import Replay from '@mui/icons-material/Replay'
import VideoLibrary from '@mui/icons-material/VideoLibrary'
import type { ReactNode } from 'react'
import type { F1TVTopContainer } from '../../../shared/f1tv/contentModel.ts'
import { Series } from '../../../shared/series.ts'
import { SeriesLabel } from '../../components/series/SeriesLabel.tsx'
import { Tile } from '../lines.tsx'

/** The first that fits the row's label decides. */
const ICONS: readonly (readonly [label: RegExp, icon: typeof Replay | Series])[] = [
  [/replays|weekend sessions/i, Replay],
  [/shows & analysis/i, LiveTv],
  [/highlights/i, AutoAwesome],
  [/press conferences/i, Mic],
  [/from the archive/i, Inventory2],
  [/formula 2|f2/i, Series.FORMULA_2],
  [/formula 3|f3/i, Series.FORMULA_3],
  [/f1 academy/i, Series.F1_ACADEMY],
  [/porsche (mobil 1 )?supercup/i, Series.PSC],
]

export function getTopContainerIcon({ metadata }: F1TVTopContainer): ReactNode {
  // Order matters: "F2 Highlights" fits the highlights pattern before the one for Formula 2. The
  // patterns must stay without the g flag, which would make test() remember its position between
  // calls.
  const Icon = ICONS.find(([label]) => label.test(metadata?.label ?? ''))?.[1] ?? VideoLibrary
  return typeof Icon === 'string' ? (
    <SeriesLabel series={Icon} aria-hidden sx={{ width: 36, height: 36, borderRadius: 2 }} />
  ) : (
    <Tile>
      <Icon fontSize="small" />
    </Tile>
  )
}
