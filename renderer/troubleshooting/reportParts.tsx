/*
 * Holds the parts that a troubleshooting page puts around its checks: the heading, the notice on
 * sharing results, and the buttons for a screenshot and a copy. They keep no state and do no
 * copying themselves; the page passes in the click handlers and texts.
 */
import ContentCopy from '@mui/icons-material/ContentCopyTwoTone'
import PhotoCamera from '@mui/icons-material/PhotoCameraTwoTone'
import Alert from '@mui/material/Alert'
import AlertTitle from '@mui/material/AlertTitle'
import Button, { type ButtonProps } from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import type { PropsWithChildren, ReactNode } from 'react'
import { displayHeading } from '../main_window/kit/theme.ts'

export const REPORT_COPIED = 'Diagnostics copied to clipboard'

/**
 * Looks like an `h2` but is the `h1` element in the document's outline.
 */
export function PageHeading({ children }: PropsWithChildren) {
  return (
    <Typography variant="h2" component="h1" sx={{ ...displayHeading, mb: 1 }}>
      {children}
    </Typography>
  )
}

/** The box above the checks, which says how to share their results. */
export function SharingNotice({
  title,
  buttons,
  children,
}: PropsWithChildren<{ title: string; buttons: ReactNode }>) {
  return (
    <Alert variant="outlined" severity="info" role="note">
      <AlertTitle>{title}</AlertTitle>
      <Typography>{children}</Typography>
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1, mt: 1.5 }}>
        {buttons}
      </Stack>
    </Alert>
  )
}

/**
 * The props are spread last, so a caller can override the look as well as add a handler.
 */
export function ScreenshotButton(props: ButtonProps) {
  return (
    <Button variant="outlined" size="small" color="info" startIcon={<PhotoCamera />} {...props} />
  )
}

export function CopyReportButton(props: ButtonProps) {
  return (
    <Button variant="outlined" size="small" color="info" startIcon={<ContentCopy />} {...props} />
  )
}
