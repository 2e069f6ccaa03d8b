/*
 * Shows the troubleshooting page: a fixed heading and introduction, then a report that runs the
 * checks and offers ways to share their results. The rows send their state up through
 * `onStateChange`, and `useCheckRun` gives the collected results back for the debug tree. The rows
 * don't need those results, so they flow one way.
 */
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { SOCIAL_ACCOUNTS } from '../components/community/socialAccounts.ts'
import { UpdateBanner } from '../components/updates/UpdateBanner.tsx'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { ExternalLink, opensOutside } from '../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../main_window/kit/makerLinks.ts'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { TroubleshootingChecks } from './checkLists.tsx'
import { useCheckRun } from './framework/useCheckRun.ts'
import {
  CopyReportButton,
  PageHeading,
  REPORT_COPIED,
  ScreenshotButton,
  SharingNotice,
} from './reportParts.tsx'
import { ShowLogFilesButton } from './ShowLogFilesButton.tsx'
import { useReportScreenshot } from './useReportScreenshot.ts'

export function TroubleshootingPage() {
  useDocumentTitle('Troubleshooting — Ravelton')
  return (
    <PageLayout title="Troubleshooting" hideTitle container containerProps={{ sx: { py: 3 } }}>
      <PageHeading>Troubleshooting</PageHeading>
      <Typography sx={{ mb: 2 }}>
        We use your system information to detect any technical or connectivity issues you may be
        facing while using Ravelton. If you have questions about how best to use the features of
        Ravelton, including how to sync multiple windows or read driver telemetry, check our{' '}
        <ExternalLink href={shortLink('/docs')}>documentation</ExternalLink> for guidance.
      </Typography>
      <Report />
    </PageLayout>
  )
}

/**
 * The hooks that change during a run are called here and not in TroubleshootingPage, so a row's
 * report renders this part again but leaves the page frame and the introduction alone.
 */
function Report() {
  // `runNumber` is the key of the check list below. When it changes, React discards the rows with
  // their local state and mounts new ones, which starts the checks afresh.
  const { results, onStateChange, runNumber, showsDebugView, copyReport } =
    useCheckRun(REPORT_COPIED)
  // The ref sits on the Stack that holds the notice, the update banner and the checks. The debug
  // tree is rendered after that Stack, so it stays outside the marked element.
  const { targetRef, takeScreenshot } = useReportScreenshot()
  // The button and the link in the text share this address, so they can't lead to different
  // places.
  const { href, Icon } = SOCIAL_ACCOUNTS.discord

  return (
    <>
      <Stack ref={targetRef} spacing={2}>
        <SharingNotice
          title="Still having issues? Join our community!"
          buttons={
            <>
              <Button
                href={href}
                {...opensOutside}
                variant="contained"
                size="small"
                color="info"
                startIcon={<Icon />}
              >
                Get help on Discord
              </Button>
              <ScreenshotButton onClick={takeScreenshot}>Screenshot this page</ScreenshotButton>
              <CopyReportButton onClick={copyReport}>Copy diagnostic information</CopyReportButton>
              <ShowLogFilesButton />
            </>
          }
        >
          Ravelton has a very lively community on Discord. If you still have issues after following
          the troubleshooting steps below, please{' '}
          <ExternalLink href={href}>join our Discord community</ExternalLink> and{' '}
          <strong>create a ticket in our #help channel</strong>.{' '}
          <strong>Please include a screenshot of this page.</strong> If we ask for your logs, the
          button below opens the folder they're in.
        </SharingNotice>
        <UpdateBanner disableGutters />
        <TroubleshootingChecks key={runNumber} onStateChange={onStateChange} />
      </Stack>
      {showsDebugView && <DebugTree data={results} />}
    </>
  )
}
