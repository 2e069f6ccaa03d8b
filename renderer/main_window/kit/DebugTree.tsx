/*
 * Shows an object as a tree in which only the top level starts unfolded.
 */
import Box from '@mui/material/Box'
import { useTheme } from '@mui/material/styles'
import { collapseAllNested, darkStyles, defaultStyles, JsonView } from 'react-json-view-lite'
import 'react-json-view-lite/dist/index.css'

/** Raw data to unfold, for developers. */
export function DebugTree({ data }: { data: object }) {
  // The viewer brings its own style sets, which don't follow the MUI theme, so the palette's mode
  // picks one.
  const style = useTheme().palette.mode === 'dark' ? darkStyles : defaultStyles
  return (
    <Box sx={{ m: 2, fontFamily: 'monospace' }}>
      <JsonView data={data} style={style} shouldExpandNode={collapseAllNested} />
    </Box>
  )
}
