/*
 * Draws the notes about the compared laps in three forms: written out in full, folded into the
 * tooltip of one icon, or as plain strings behind a header button. The first two take the same
 * LapNote objects and rely on their order and keys, while the header takes bare texts. Nothing
 * here keeps state or sorts.
 */
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import WarningAmber from '@mui/icons-material/WarningAmber'
import Alert from '@mui/material/Alert'
import AlertTitle from '@mui/material/AlertTitle'
import Divider from '@mui/material/Divider'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { tabularNumbersStyle } from '../../tabularNumbersStyle.ts'
import type { LapNote } from './noteTexts.ts'

export function LapNotesList({ notes }: { notes: readonly LapNote[] }) {
  return notes.map(({ key, severity, title, body, figures, muted }) => {
    const style = figures ? tabularNumbersStyle : undefined
    // Only a warning shows its title here; for other notes the body has to say it all. In the same
    // way, muted has no effect on a warning.
    return severity === 'warning' ? (
      <Alert key={key} severity="warning" variant="outlined" style={style}>
        {title && <AlertTitle>{title}</AlertTitle>}
        {body}
      </Alert>
    ) : (
      <Typography
        key={key}
        variant="caption"
        color={muted ? 'textDisabled' : 'textSecondary'}
        style={style}
      >
        {body}
      </Typography>
    )
  })
}

export function LapNotesIcon({ notes }: { notes: readonly LapNote[] }) {
  const [first] = notes
  if (!first) return null
  // Three notes give "3 things to know about these laps"; a single one is named by its title, if
  // it has one.
  const name =
    notes.length > 1
      ? `${notes.length} things to know about these laps`
      : (first.title ?? 'Something to know about these laps')
  const list = (
    <Stack spacing={0.75} divider={<Divider sx={{ borderColor: 'currentColor', opacity: 0.3 }} />}>
      {notes.map(({ key, title, body, figures }) => (
        <Typography key={key} variant="caption" style={figures ? tabularNumbersStyle : undefined}>
          {title && <b style={{ display: 'block' }}>{title}</b>}
          {body}
        </Typography>
      ))}
    </Stack>
  )
  // The first note speaks for all. This works because buildLapNotes puts warnings first; in
  // another order, a warning could hide behind the info icon.
  const Icon = first.severity === 'warning' ? WarningAmber : InfoOutlined
  // An SvgIcon is hidden from screen readers and can't take focus by default, hence aria-hidden
  // and tabIndex. With describeChild, the tooltip becomes the description and leaves the
  // aria-label as the name.
  return (
    <Tooltip title={list} describeChild placement="bottom-end">
      <Icon
        role="img"
        aria-hidden={false}
        aria-label={name}
        tabIndex={0}
        fontSize="small"
        sx={{ color: first.severity === 'warning' ? 'warning.main' : 'text.secondary' }}
      />
    </Tooltip>
  )
}

/**
 * The texts serve as keys, so they must differ from each other. An empty list still draws the
 * button.
 */
export function HeaderNotesIcon({ notes }: { notes: readonly string[] }) {
  const list = notes.map((note) => (
    <Typography key={note} variant="caption" component="p" style={tabularNumbersStyle}>
      {note}
    </Typography>
  ))
  return (
    <Tooltip title={list} describeChild>
      <IconButton
        size="small"
        aria-label="What to know about these laps"
        sx={{ p: 0.25, fontSize: 16 }}
      >
        <InfoOutlined fontSize="inherit" />
      </IconButton>
    </Tooltip>
  )
}
