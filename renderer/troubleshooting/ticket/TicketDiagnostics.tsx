/*
 * Runs the checks for one ticket and shows how far their submission has come. The rows report into
 * `useCheckRun`, whose results feed both `useSubmission` and the progress ring. The list of checks
 * sits in a panel that starts closed, together with ways to share the results by hand. The status
 * line above it follows the submission from gathering to sent or failed.
 */
import ExpandLess from '@mui/icons-material/ExpandLess'
import ExpandMore from '@mui/icons-material/ExpandMore'
import Box from '@mui/material/Box'
import Card from '@mui/material/Card'
import CircularProgress from '@mui/material/CircularProgress'
import Collapse from '@mui/material/Collapse'
import Divider from '@mui/material/Divider'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { type ReactNode, useState } from 'react'
import { useSearchParams } from 'react-router'
import { sleep } from '../../../shared/deadline.ts'
import { UpdateBanner } from '../../components/updates/UpdateBanner.tsx'
import { DebugTree } from '../../main_window/kit/DebugTree.tsx'
import { TroubleshootingChecks } from '../checkLists.tsx'
import { CheckStatusIcon } from '../framework/CheckRow.tsx'
import { TroubleshootingStatus } from '../framework/outcome.ts'
import { type CheckResults, countResults } from '../framework/results.ts'
import { useCheckRun } from '../framework/useCheckRun.ts'
import {
  CopyReportButton,
  PageHeading,
  REPORT_COPIED,
  ScreenshotButton,
  SharingNotice,
} from '../reportParts.tsx'
import { useReportScreenshot } from '../useReportScreenshot.ts'
import { type Submission, useSubmission } from './useSubmission.ts'

/** How long a screenshot waits for the details panel to open. */
const UNFOLDING_MS = 1000

export function TicketDiagnostics({ code }: { code: string }) {
  // The query is read for the debug view only; the results are sent under `code`.
  const [query] = useSearchParams()
  const [areDetailsOpen, setAreDetailsOpen] = useState(false)
  const { results, onStateChange, runNumber, showsDebugView, copyReport } =
    useCheckRun(REPORT_COPIED)
  // Gets the results anew with each report of a row, and decides from them when to send.
  const submission = useSubmission(code, results)
  // The screenshot's target lies inside the panel, so the panel must be open before the picture is
  // taken.
  const { targetRef, takeScreenshot } = useReportScreenshot(async () => {
    setAreDetailsOpen(true)
    // Setting the state only starts the opening animation. Without the wait, the panel could be
    // caught half open.
    await sleep(UNFOLDING_MS)
  })

  // `Collapse` keeps its children mounted while it is closed, and the checks depend on this: they
  // run and report without the panel ever being opened. If it unmounted them, nothing would be
  // gathered and nothing sent. A new `runNumber` remounts the list, which starts the checks again.
  return (
    <Box sx={{ py: 3 }}>
      <PageHeading>System diagnostics</PageHeading>
      <Typography sx={{ mb: 2 }}>
        To help you better, we're running a series of diagnostic checks. This should only take a few
        moments. You can see the status below. Once all diagnostic tests are complete, the results
        will be automatically submitted to our support team and you can return to your ticket in
        Discord.
      </Typography>
      <Card>
        <Stack direction="row" spacing={2} sx={{ p: 2, alignItems: 'center' }}>
          <SubmissionStatus submission={submission} results={results} />
          <IconButton
            aria-label="Details"
            aria-expanded={areDetailsOpen}
            onClick={() => setAreDetailsOpen(!areDetailsOpen)}
          >
            {areDetailsOpen ? <ExpandLess /> : <ExpandMore />}
          </IconButton>
        </Stack>
        <Collapse in={areDetailsOpen}>
          <Divider />
          <Stack ref={targetRef} spacing={2} sx={{ p: 2 }}>
            <SharingNotice
              title="Copy diagnostics"
              buttons={
                <>
                  <ScreenshotButton onClick={takeScreenshot}>
                    Copy diagnostics screenshot
                  </ScreenshotButton>
                  <CopyReportButton onClick={copyReport}>Copy diagnostics data</CopyReportButton>
                </>
              }
            >
              This page automatically runs a series of checks and then reports back diagnostics data
              to our support team. You can also copy this data to your clipboard or take a
              screenshot of this page to share with our support team, if needed.
            </SharingNotice>
            <UpdateBanner disableGutters />
            <TroubleshootingChecks key={runNumber} onStateChange={onStateChange} />
          </Stack>
        </Collapse>
      </Card>
      {showsDebugView && (
        <DebugTree data={{ data: results, code, ticketId: query.get('ticketId') }} />
      )}
    </Box>
  )
}

/**
 * Turns the submission's state into one line. Each case returns a `StatusLine` in the same place,
 * so React keeps the element with the status role and changes its content, which screen readers
 * can announce. There is no default case, so a new submission type needs its own.
 */
function SubmissionStatus({
  submission,
  results,
}: {
  submission: Submission
  /**
   * Used only while gathering, to work out the progress.
   */
  results: CheckResults
}) {
  switch (submission.type) {
    case 'gathering': {
      const { total, loading } = countResults(results)
      // With 20 results of which 5 are loading, this is 75. Before the first report the total is
      // 0, and the division would give NaN, so the ring spins without a value instead. The figure
      // can drop when a further row starts to report: 1 of 4 loading is 75, 2 of 5 is 60.
      const percent = total > 0 ? 100 * (1 - loading / total) : undefined
      return <StatusLine mark={<Progress percent={percent} />}>Gathering diagnostics...</StatusLine>
    }
    case 'sending':
      return <StatusLine mark={<Progress />}>Submitting diagnostics to server...</StatusLine>
    case 'submitted':
      return (
        <StatusLine mark={<CheckStatusIcon status={TroubleshootingStatus.SUCCESS} />}>
          <strong>Diagnostics submitted successfully</strong>, you can return to the ticket in
          Discord.
        </StatusLine>
      )
    // The reason is either the service's own message or the text of an error on the way to it.
    case 'failed':
      return (
        <StatusLine mark={<CheckStatusIcon status={TroubleshootingStatus.ERROR} />}>
          <strong>Error while submitting diagnostics</strong>: {submission.reason}
        </StatusLine>
      )
  }
}

/**
 * Returns a fragment, so that the mark and the text become direct items of the caller's row. The
 * text takes all the free width and pushes the details button to the edge.
 */
function StatusLine({ mark, children }: { mark: ReactNode; children: ReactNode }) {
  return (
    <>
      {mark}
      <Typography role="status" sx={{ flex: 1, overflowWrap: 'anywhere' }}>
        {children}
      </Typography>
    </>
  )
}

function Progress({ percent }: { percent?: number }) {
  // Compares with undefined because 0 is a real value: it means that every check is still loading.
  const variant = percent === undefined ? 'indeterminate' : 'determinate'
  return (
    <CircularProgress
      size={24}
      variant={variant}
      value={percent}
      enableTrackSlot
      aria-label="Progress"
    />
  )
}
