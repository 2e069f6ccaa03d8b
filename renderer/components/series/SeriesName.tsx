/*
 * Writes the name of a series in its own colour or gradient. The keys of the style table are also
 * the text that is shown, so renaming a key changes what the user reads.
 */
import Box from '@mui/material/Box'
import { blue } from '@mui/material/colors'

/** How each series that Ravelton serves writes its name. */
export const SERIES_NAME_STYLES = {
  F1: { color: 'secondary.main' },
  IndyCar: { color: blue[500] },
  NASCAR: {
    backgroundImage: 'linear-gradient(50deg, #FFD659 0%, #E4002B 50%, #007AC2 100%)',
    backgroundClip: 'text',
    color: 'transparent',
  },
  WEC: { color: blue[600] },
} as const

export type ServedSeries = keyof typeof SERIES_NAME_STYLES

export function SeriesName({ series }: { series: ServedSeries }) {
  return (
    <Box component="span" sx={{ ...SERIES_NAME_STYLES[series], fontWeight: 800 }}>
      {series}
    </Box>
  )
}
