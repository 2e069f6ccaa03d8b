import Box, { type BoxProps } from '@mui/material/Box'
import CircularProgress from '@mui/material/CircularProgress'
import { keyframes, styled } from '@mui/material/styles'

const Area = styled(Box)({
  display: 'grid',
  placeItems: 'center',
  flexGrow: 1,
  height: '100%',
  minHeight: 120,
  // Most waits are over before this delay, and a spinner that flashes looks slower than none.
  animation: `${keyframes({ from: { opacity: 0 } })} 200ms 150ms backwards`,
})

/** Fills its area while a screen's code or data loads. */
export function LoadingIndicator(props: BoxProps) {
  return (
    <Area {...props}>
      <CircularProgress color="secondary" aria-label="Loading" />
    </Area>
  )
}
