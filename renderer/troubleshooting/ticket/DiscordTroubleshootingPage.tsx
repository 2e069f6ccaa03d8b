/*
 * Chooses between two views by the route: without a code it shows a form, with one it runs that
 * ticket's diagnostics. The form doesn't pass the code on directly but navigates to a route that
 * contains it, and the page then renders the other view. The code is thus kept in the route, not
 * in the page's state.
 */
import ArrowForward from '@mui/icons-material/ArrowForward'
import Button from '@mui/material/Button'
import Container from '@mui/material/Container'
import Typography from '@mui/material/Typography'
import { type SyntheticEvent, useState } from 'react'
import { useNavigate, useParams } from 'react-router'
import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { PageLayout } from '../../main_window/frame/PageLayout.tsx'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { PageHeading } from '../reportParts.tsx'
import { DiagnosticsCodeInput } from './DiagnosticsCodeInput.tsx'
import { TicketDiagnostics } from './TicketDiagnostics.tsx'

const CODE_LENGTH = 9

/** Asks for a support ticket's code, then runs the checks and sends their results under it. */
export function DiscordTroubleshootingPage() {
  const { code } = useParams()
  useDocumentTitle('Troubleshooting — Ravelton')
  // The key remounts the diagnostics when the route's code changes. A submission is sent once per
  // mount, so without the key a second ticket would get none.
  return (
    <PageLayout title="Troubleshooting" hideTitle container>
      {code ? <TicketDiagnostics key={code} code={code} /> : <CodeForm />}
    </PageLayout>
  )
}

function CodeForm() {
  const navigate = useNavigate()
  const { enqueue } = useNotifications()
  const [code, setCode] = useState('')

  function start(event: SyntheticEvent): void {
    // Otherwise the browser would submit the form itself and reload the window.
    event.preventDefault()
    // The length is the only check. The input leaves no gaps, so nine characters mean that every
    // cell is filled.
    if (code.length === CODE_LENGTH) {
      // A typed code may contain a slash, which would split the path unless it is encoded.
      void navigate(`/troubleshooting/discord/${encodePathSegment(code)}`)
    } else {
      enqueue('Please enter a valid 9-character diagnostics code', { variant: 'error' })
    }
  }

  return (
    <Container component="form" maxWidth="sm" onSubmit={start} sx={{ py: 4, textAlign: 'center' }}>
      <PageHeading>Enter diagnostics code</PageHeading>
      <Typography color="textSecondary">
        To get started with automatic system diagnostics, please enter the 9-character code provided
        in your Discord support ticket. We'll collect relevant information about your system to help
        diagnose and resolve any issues you may be experiencing.
      </Typography>
      <DiagnosticsCodeInput length={CODE_LENGTH} separator="-" value={code} onChange={setCode} />
      <Button type="submit" variant="contained" endIcon={<ArrowForward />}>
        Start diagnostics
      </Button>
    </Container>
  )
}
