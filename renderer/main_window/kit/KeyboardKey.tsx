import { styled } from '@mui/material/styles'

/** A key cap in a text. */
export const KeyboardKey = styled('kbd')(({ theme }) => ({
  display: 'inline-block',
  margin: theme.spacing(0.5, 0),
  padding: theme.spacing(0, 1),
  fontFamily: 'ui-monospace, SFMono-Regular, Menlo, Consolas, "Liberation Mono", monospace',
  fontWeight: 900,
  backgroundColor: theme.palette.action.hover,
  border: `solid ${theme.palette.divider}`,
  borderWidth: '1px 2px 4px',
  borderRadius: theme.shape.borderRadius,
}))
