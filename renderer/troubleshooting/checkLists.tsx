/*
 * Arranges the check rows in titled cards, as a full list and as a shorter one. The lists hold no
 * results: they hand their own props on to the rows, and a row reads its data, judges it and
 * reports upwards by itself. The order of the elements here is the order on the screen.
 */
import Card from '@mui/material/Card'
import CardHeader from '@mui/material/CardHeader'
import Divider from '@mui/material/Divider'
import List from '@mui/material/List'
import { memo, type PropsWithChildren } from 'react'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import {
  AccountStatusCheck,
  ArchiveAccessCheck,
  SyndicationProviderCheck,
  TokenLifetimeCheck,
} from './checks/accountChecks.tsx'
import { CountryCompatibilityCheck, SessionCountryCheck } from './checks/countryChecks.tsx'
import {
  ManifestCacheCheck,
  PlaybackTokensCheck,
  PlayFromStartCheck,
  VideoPlaybackCheck,
  WidevineCheck,
} from './checks/playbackChecks.tsx'
import {
  AppVersionCheck,
  ClockAccuracyCheck,
  DisplaysCheck,
  RecentLogsCheck,
  ServerConfigCheck,
  ServerSyncsCheck,
  StreamingSoftwareCheck,
  SystemResourcesCheck,
  SystemUptimeCheck,
} from './checks/systemChecks.tsx'
import type { CheckProps } from './framework/results.ts'

// Both lists are memoised: every report renders the page again, but concerns only one row.

/** Every check, for the troubleshooting page and for support tickets. */
export const TroubleshootingChecks = memo(function TroubleshootingChecks(props: CheckProps) {
  // `memo` compares the props shallowly, so the caller has to pass the same `onStateChange`
  // function on each render. An inline arrow function would make all the rows render again after
  // each report.
  return (
    <>
      <CheckGroup title="F1 TV Account">
        <AccountStatusCheck {...props} />
        <SyndicationProviderCheck {...props} />
        <TokenLifetimeCheck {...props} />
        <ArchiveAccessCheck {...props} />
        <CountryCompatibilityCheck {...props} />
        <SessionCountryCheck {...props} />
      </CheckGroup>
      <CheckGroup title="System">
        <DisplaysCheck {...props} />
        <ServerConfigCheck {...props} />
        <ServerSyncsCheck {...props} />
        <StreamingSoftwareCheck {...props} />
        <SystemResourcesCheck {...props} />
        <SystemUptimeCheck {...props} />
        <ClockAccuracyCheck {...props} />
        <AppVersionCheck {...props} />
        <RecentLogsCheck {...props} />
      </CheckGroup>
      <CheckGroup title="Playback">
        <PlayFromStartCheck {...props} />
        <VideoPlaybackChecks {...props} />
        <ManifestCacheCheck {...props} />
        <PlaybackTokensCheck {...props} />
        <WidevineCheck {...props} />
      </CheckGroup>
    </>
  )
})

/** The shorter list that a new user sees during onboarding. */
export const PrecheckChecks = memo(function PrecheckChecks(props: CheckProps) {
  // The token row gets `hideActions`, so it shows its outcome here without the button that renews
  // the tokens.
  return (
    <>
      <CheckGroup title="Account">
        <AccountStatusCheck {...props} />
        <TokenLifetimeCheck {...props} hideActions />
        <CountryCompatibilityCheck {...props} />
        <SessionCountryCheck {...props} />
      </CheckGroup>
      <CheckGroup title="System">
        <SystemResourcesCheck {...props} />
        <SystemUptimeCheck {...props} />
        <ClockAccuracyCheck {...props} />
        <AppVersionCheck {...props} />
      </CheckGroup>
      <CheckGroup title="Playback">
        <PlayFromStartCheck {...props} />
        <VideoPlaybackChecks {...props} />
      </CheckGroup>
    </>
  )
})

/**
 * CardHeader renders its title as a span by default. The `h2` gives each group a real heading
 * below the page's own.
 */
function CheckGroup({ title, children }: PropsWithChildren<{ title: string }>) {
  return (
    <Card component="section" variant="outlined">
      <CardHeader title={title} slotProps={{ title: { component: 'h2' } }} />
      <Divider />
      <List>{children}</List>
    </Card>
  )
}

/**
 * Makes one row for each content item in the config, so an empty list gives no playback rows at
 * all. Both lists above use it.
 */
function VideoPlaybackChecks(props: CheckProps) {
  const items = useConfig().config.f1tvTroubleshootingContentItems
  // The key joins both fields, so items that share a label but not a content ID stay apart.
  // Editing either one in the config mounts a new row instead of reusing the state of the old one.
  // Two items that are equal in both fields would clash.
  return items.map(({ label, contentId }) => (
    <VideoPlaybackCheck
      key={`${label} ${contentId}`}
      {...props}
      label={label}
      contentId={contentId}
    />
  ))
}
