/*
 * Shows one event as a heading that folds its documents in and out, with a row for each document.
 * The group holds only whether it is open; which document is previewed is up to the parent, which
 * hears of a click through `onPreview`. While the group is closed its rows are unmounted, so they
 * must not hold state that has to survive. A row reads the config itself, because the AI summary
 * can be switched off while the list is on screen.
 */
import ExpandLess from '@mui/icons-material/ExpandLess'
import ExpandMore from '@mui/icons-material/ExpandMore'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import OpenInNew from '@mui/icons-material/OpenInNew'
import Collapse from '@mui/material/Collapse'
import IconButton from '@mui/material/IconButton'
import List from '@mui/material/List'
import ListItem from '@mui/material/ListItem'
import ListItemButton from '@mui/material/ListItemButton'
import ListItemText from '@mui/material/ListItemText'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { memo, useState } from 'react'
import type { FIADocument, FIADocumentEvent } from '../../../shared/maker/fiaDocuments.ts'
import { countOf } from '../../../shared/text.ts'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { TimestampDisplay } from '../../main_window/kit/TimestampDisplay.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useCopy } from '../../main_window/kit/useCopy.ts'
import { isWebAddress } from './documents.ts'

interface FIADocumentEventGroupProps {
  event: FIADocumentEvent
  /**
   * Counts only when the group is mounted. A later change neither opens nor closes it.
   */
  isOpenAtFirst: boolean
  onPreview: (document: FIADocument) => void
}

const SUMMARY_WARNING =
  "This summary has been created with AI, it may contain errors or hallucinations. Always verify the information from the original document. This feature can be turned off in 'Experimental' settings."

export function FIADocumentEventGroup(props: FIADocumentEventGroupProps) {
  // The `event` inside the prop is the event's name, which serves as the heading and as the label
  // of the list.
  const { event, documents } = props.event
  const [isOpen, setIsOpen] = useState(props.isOpenAtFirst)
  return (
    <>
      <ListItemButton
        divider
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        sx={{ bgcolor: 'rgba(0, 0, 0, 0.1)' }}
      >
        <ListItemText
          primary={event}
          secondary={countOf(documents.length, 'document')}
          slotProps={{ primary: { sx: displayHeading } }}
        />
        {isOpen ? <ExpandLess /> : <ExpandMore />}
      </ListItemButton>
      <Collapse in={isOpen} unmountOnExit>
        <List disablePadding aria-label={event}>
          {documents.map((document, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: addresses can repeat, and a row has no state
            <FIADocumentRow key={position} document={document} onPreview={props.onPreview} />
          ))}
        </List>
      </Collapse>
    </>
  )
}

/**
 * Opening or closing the group renders it again, and `memo` spares the rows as long as `document`
 * and `onPreview` keep their identity. A parent that passed a new function each time would undo
 * this.
 */
const FIADocumentRow = memo(function FIADocumentRow({
  document,
  onPreview,
}: { document: FIADocument } & Pick<FIADocumentEventGroupProps, 'onPreview'>) {
  const { config } = useConfig()
  const copy = useCopy()
  const { title, url, date, analysis } = document
  // False when the setting is off and undefined when the document has no analysis. Either way
  // React draws nothing for it.
  const summary = config.fiaDocumentAnalysisEnabled && analysis?.short_summary

  // An address with another scheme gets no link, since a click would hand it to the system. As a
  // `secondaryAction` the link stands beside the row's button, not inside it, so a click on it
  // doesn't open the preview as well.
  const openButton = isWebAddress(url) && (
    <Tooltip title="Open in browser">
      <IconButton edge="end" href={url} {...opensOutside}>
        <OpenInNew fontSize="small" />
      </IconButton>
    </Tooltip>
  )
  // A click previews the document and a right-click copies its address, which also works for an
  // address that can't be opened.
  return (
    <ListItem divider disablePadding secondaryAction={openButton}>
      <ListItemButton
        onClick={() => onPreview(document)}
        onContextMenu={() => copy(url, 'Document URL copied to clipboard')}
      >
        <Stack sx={{ gap: 0.25, pr: 2, overflowWrap: 'anywhere' }}>
          <Typography sx={{ fontWeight: 700 }}>{title}</Typography>
          {summary && (
            <Typography variant="body2" sx={{ display: 'flex', gap: 0.75 }}>
              <Tooltip title={SUMMARY_WARNING}>
                <InfoOutlined color="info" sx={{ fontSize: 16, mt: 0.25 }} />
              </Tooltip>
              <i>{summary}</i>
            </Typography>
          )}
          <TimestampDisplay
            timestamp={date}
            variant="body2"
            color="textSecondary"
            sx={{ alignSelf: 'start' }}
          />
        </Stack>
      </ListItemButton>
    </ListItem>
  )
})
