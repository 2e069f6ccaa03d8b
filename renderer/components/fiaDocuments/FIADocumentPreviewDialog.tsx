/*
 * Shows a document full screen in an iframe, with buttons to close it and to open the original
 * address. `usePreview` downloads the file and returns either an address for the iframe or the
 * text of a failure; as long as it has neither, a loading indicator is shown. One abort signal per
 * download ties its parts together: it stops the request, silences late results and releases the
 * blob.
 */
import Close from '@mui/icons-material/Close'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import { useEffect, useState } from 'react'
import { errorMessage } from '../../../shared/errors.ts'
import type { FIADocument } from '../../../shared/maker/fiaDocuments.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { buildFIADocumentPreviewUrl, fetchPdf, isWebAddress } from './documents.ts'

const FRAME_STYLE = { display: 'block', width: '100%', height: '100%', minHeight: 800, border: 0 }

export function FIADocumentPreviewDialog(props: { document: FIADocument; onClose: () => void }) {
  const { title, url } = props.document
  const { src, failure } = usePreview(url)
  return (
    <Dialog open fullScreen onClose={props.onClose}>
      <Stack direction="row" sx={{ alignItems: 'center', pr: 2 }}>
        <DialogTitle noWrap sx={{ flex: 1, fontWeight: 700 }}>
          {title}
        </DialogTitle>
        <IconButton aria-label="Close preview" onClick={props.onClose}>
          <Close />
        </IconButton>
      </Stack>
      <DialogContent dividers sx={{ p: 0 }}>
        {src && <iframe title={title} src={src} style={FRAME_STYLE} />}
        {failure && (
          <EmptyState
            title="This document can't be previewed"
            description={failure}
            containerProps={{ role: 'alert', sx: { height: '100%' } }}
          />
        )}
        {!src && !failure && <LoadingIndicator />}
      </DialogContent>
      <DialogActions>
        {isWebAddress(url) && (
          <Button href={url} {...opensOutside}>
            Download PDF
          </Button>
        )}
        <Button onClick={props.onClose}>Close</Button>
      </DialogActions>
    </Dialog>
  )
}

/** Downloads the document from the mirror, and holds it as a blob until the preview closes. */
function usePreview(documentUrl: string) {
  const [preview, setPreview] = useState<{ src?: string; failure?: string }>({})

  useEffect(() => {
    const closing = new AbortController()
    const { signal } = closing

    async function load(): Promise<void> {
      // Throws for an address that isn't on the web. Inside the async function this becomes a
      // rejection, so it is shown like a failed download.
      const address = buildFIADocumentPreviewUrl(documentUrl)
      const pdf = await fetchPdf(address, signal)
      // The preview may close just after the file has arrived. A listener added to an aborted
      // signal never runs, so a blob address made now would never be released.
      if (signal.aborted) return
      const blobUrl = URL.createObjectURL(pdf)
      signal.addEventListener('abort', () => URL.revokeObjectURL(blobUrl))
      // The viewer's parameters sit in the fragment, which the blob's address lacks until it is
      // appended here.
      setPreview({ src: blobUrl + address.hash })
    }
    // Closing the preview makes the request fail too, and that is no failure to show.
    load().catch((error) => signal.aborted || setPreview({ failure: errorMessage(error) }))
    return () => closing.abort()
  }, [documentUrl])

  return preview
}
