/*
 * Shows the FIA documents of one series and season. The route is the only place where the choice
 * is kept: a tab links to the route that combines its own value with the other one now in use, and
 * the heading, the window title, the current tabs and the list are derived from the parameters
 * that result. The config supplies the tabs and, through their first entries, the defaults.
 */
import Tune from '@mui/icons-material/Tune'
import Card from '@mui/material/Card'
import Divider from '@mui/material/Divider'
import FormControlLabel from '@mui/material/FormControlLabel'
import IconButton from '@mui/material/IconButton'
import Popover from '@mui/material/Popover'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { useParams } from 'react-router'
import { FiaDocumentAnalysisEnabledSwitch } from '../components/content/FiaDocumentAnalysisEnabledSwitch.tsx'
import { FIADocumentList } from '../components/fiaDocuments/FIADocumentList.tsx'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { ErrorBoundary } from '../main_window/kit/ErrorBoundary.tsx'
import { LinkTabs } from '../main_window/kit/LinkTabs.tsx'
import { displayHeading } from '../main_window/kit/theme.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { usePopover } from '../main_window/kit/useMenu.ts'

export function FIADocumentsPage() {
  const { fiaSeries, fiaSeasons } = useConfig().config
  // The defaults apply when a parameter is absent from the route. The literals are the last resort
  // for an empty config list: with no parameter and fiaSeries [], the series is 'f1'. A value from
  // the route is used as it is, even if the config doesn't list it.
  const { series = fiaSeries[0] ?? 'f1', season = fiaSeasons[0] ?? '2026' } = useParams()
  const heading = `FIA Documents ${series.toUpperCase()} ${season}`
  useDocumentTitle(`${heading} — Ravelton`)

  // The layout gets a title but hides it, because the page draws its own h1, which also names the
  // series and shares its row with the series tabs.
  return (
    <PageLayout
      title={`FIA Documents ${season}`}
      hideTitle
      container
      containerProps={{ maxWidth: 'md' }}
    >
      <Stack direction="row" sx={{ alignItems: 'center', gap: 2, my: 3 }}>
        <Typography variant="h4" component="h1" noWrap sx={{ ...displayHeading, flex: 1 }}>
          {heading}
        </Typography>
        <LinkTabs
          aria-label="Series"
          tabs={fiaSeries.map((label) => ({ label, to: getRoute(label, season) }))}
          current={getRoute(series, season)}
          sx={{ '& .MuiTab-root': { minWidth: 56 } }}
        />
      </Stack>
      <Card raised sx={{ mb: 4, borderRadius: 3 }}>
        <Stack direction="row" sx={{ alignItems: 'center', pr: 1 }}>
          <LinkTabs
            aria-label="Season"
            tabs={fiaSeasons.map((label) => ({ label, to: getRoute(series, label) }))}
            current={getRoute(series, season)}
            sx={{ flex: 1 }}
          />
          <FIADocumentSettingsButton />
        </Stack>
        <Divider />
        {/* Another series or season starts afresh, also after a failure. */}
        <ErrorBoundary key={getRoute(series, season)}>
          <FIADocumentList season={season} series={series} disablePadding />
        </ErrorBoundary>
      </Card>
    </PageLayout>
  )
}

/**
 * One call of usePopover supplies the props of both the button and the popover, which ties the two
 * together. The hook is called here and not in the page, so what it holds belongs to this button
 * alone.
 */
function FIADocumentSettingsButton() {
  const { buttonProps, popoverProps } = usePopover()
  return (
    <>
      <Tooltip title="Document settings">
        <IconButton {...buttonProps}>
          <Tune />
        </IconButton>
      </Tooltip>
      <Popover {...popoverProps}>
        <FormControlLabel
          label={<b>Show AI summaries</b>}
          labelPlacement="start"
          control={<FiaDocumentAnalysisEnabledSwitch />}
          sx={{ mx: 2, my: 1, gap: 2 }}
        />
      </Popover>
    </>
  )
}

/**
 * The result is a link target, the value that marks the current tab, and the key of the error
 * boundary, so all three must be built here to match. Encoding keeps a slash inside its segment:
 * 'a/b' and '2026' give /fia/documents/a%2Fb/2026.
 */
function getRoute(series: string, season: string): string {
  return `/fia/documents/${encodeURIComponent(series)}/${encodeURIComponent(season)}`
}
