/*
 * Declares the debug settings section: developer switches, experimental features, service
 * addresses and the tuning of the live timing relay. The entries are data made by the row helpers,
 * which take a config key as first argument or, for a row with its own input, in configKeys.
 * Several address fields also pass a function that turns the typed text into the value to store,
 * and this is where they differ from each other. The three relay thresholds get their number rules
 * from one shared factory, called with the same config key as the row.
 */
import BugReportOutlined from '@mui/icons-material/BugReportOutlined'
import { LIVE_TIMING_SOURCES } from '../../../shared/liveTiming/sources.ts'
import { services } from '../../../shared/services.ts'
import { relayThresholdRule } from '../editors/numberRules.ts'
import { AddressField, InstantAddressField, OtaFeatureFlagsInput } from '../editors/textFields.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { choiceRow, numberRow, row, subgroup, switchRow } from './rows.tsx'

/**
 * Runs from no logging to the most detailed. Off is stored as the string "none", so turning
 * logging off is an explicit value and not a missing one. The labels can be reworded freely, but
 * changing a value would leave a config saved with the old one without a matching option here.
 */
const LOG_LEVEL_OPTIONS = [
  { value: 'none', label: 'Off' },
  { value: 'error', label: 'Error' },
  { value: 'warn', label: 'Warning' },
  { value: 'info', label: 'Info' },
  { value: 'debug', label: 'Debug' },
  { value: 'trace', label: 'Trace' },
] as const

export const debugSection: SettingsSection = {
  id: 'debug',
  type: 'debug',
  group: 'system',
  title: 'Debug settings',
  description: 'Development and debug settings',
  icon: <BugReportOutlined fontSize="small" />,
  settings: [
    subgroup('general', 'General', [
      row({
        id: 'ota-feature-flags',
        title: 'OTA feature flags',
        description: 'Feature flags to pass to the OTA config endpoint to enable/disable features',
        configKeys: ['otaConfigFeatureFlags'],
        input: <OtaFeatureFlagsInput />,
      }),
      row({
        id: 'stream-test-server',
        title: 'Stream test server',
        description:
          'Use a test server to load the streams. The hostname will be used in this format: [host]/stream/:channel_id/(manifest.mpd|master.m3u8)',
        configKeys: ['streamTestServer'],
        input: <InstantAddressField configKey="streamTestServer" example="http://localhost:3030" />,
      }),
      switchRow('devMode', {
        id: 'dev-mode',
        title: 'Dev mode',
        description: 'Enables developer mode',
      }),
      switchRow('redactContent', {
        id: 'redact-content',
        title: 'Redact content',
        description: 'Redacts video content in the app',
      }),
      switchRow('experimentalIndycarEnabled', {
        id: 'indycar',
        title: 'Enable experimental IndyCar series',
        description: 'Adds support for the IndyCar series',
      }),
      switchRow('experimentalNascarEnabled', {
        id: 'nascar',
        title: 'Enable experimental NASCAR series',
        description: 'Adds support for the NASCAR series',
      }),
      switchRow('experimentalWECEnabled', {
        id: 'wec',
        title: 'Enable experimental WEC series',
        description: 'Adds support for the WEC series',
      }),
      switchRow('experimentalNativeWindowDragEnabled', {
        id: 'native-window-dragging',
        title: 'Enable native window dragging',
        description:
          'The operating system moves windows instead of the app. Adds snapping to screen edges, and a shake to minimise every other window',
      }),
      switchRow('enableSetups', {
        id: 'enable-setups',
        title: 'Setups',
        description: 'Enables Setups',
      }),
      choiceRow('logLevel', LOG_LEVEL_OPTIONS, {
        id: 'log-level',
        title: 'Log level',
        description: 'Set the log level',
      }),
      row({
        id: 'api-endpoint',
        title: 'Ravelton API endpoint',
        description: 'You can use this to point the app at a local API server',
        configKeys: ['f1rvAPIEndpoint'],
        input: (
          <AddressField
            configKey="f1rvAPIEndpoint"
            writesUnchanged
            example={services.f1rvAPIEndpoint}
            // An empty endpoint would cut the application off from its service.
            toStored={(text) => (text.trim() ? text : undefined)}
          />
        ),
      }),
      switchRow('experimentalDriverOfTheDayEnabled', {
        id: 'driver-of-the-day',
        title: 'Enable Driver of the Day',
        description:
          "Show Driver of the Day in the additional windows list. It shows F1's current poll and lets you vote from here",
      }),
      switchRow('experimentalTyreStintsEnabled', {
        id: 'tyre-stints',
        title: 'Enable Tyre Stints',
        description: 'Show Tyre Stints in the additional windows list',
      }),
    ]),
    subgroup('livetiming', 'Live Timing', [
      switchRow('telemetryShowAeroSOC', {
        id: 'aero-and-soc-telemetry',
        title: 'Show aerodynamic and state of charge (SoC) telemetry',
        description:
          'For 2026 and newer sessions, shows experimental aerodynamic and state of charge telemetry in place of DRS',
      }),
      choiceRow('f1DefaultLiveTimingSource', LIVE_TIMING_SOURCES, {
        id: 'live-timing-default-source',
        title: 'Default source',
        description:
          'The feed the F1 Live Timing page connects to on startup. Point it at the mock server to work offline. Changing the source on the Live Timing page itself only affects that session',
      }),
      switchRow('experimentalTimelineEngine', {
        id: 'timeline-engine',
        title: 'Timeline engine',
        description:
          'Needed by "Relay backfill", and without effect on anything else: live and replay timing run on this engine either way. On by default',
      }),
      switchRow('experimentalLiveTimingEngine', {
        id: 'background-engine',
        title: 'Background engine',
        description:
          'Timing windows and the local API read the background process that runs live and replay timing, instead of the copies that the main process passes on. Off by default while we test it',
      }),
      switchRow('experimentalLiveTimingRelay', {
        id: 'relay-backfill',
        title: 'Relay backfill',
        description:
          'Fetch delayed Live Timing from the relay when you join a live session, so the delayed playhead is ready straight away instead of waiting to buffer. Needs the timeline engine. Off by default while we test it',
      }),
      row({
        id: 'relay-base-url',
        title: 'Relay base URL',
        description:
          "The relay to fetch backfills from. Leave this as the default unless you're running your own",
        configKeys: ['liveTimingRelayBaseURL'],
        input: (
          <AddressField
            configKey="liveTimingRelayBaseURL"
            example={services.liveTimingRelayBaseURL}
            toStored={(text) => text}
          />
        ),
      }),
      numberRow(
        'liveTimingRelayMinBufferedEvents',
        relayThresholdRule('liveTimingRelayMinBufferedEvents'),
        {
          id: 'relay-buffered-events',
          title: 'Relay buffered events',
          description:
            "How many of your own Live Timing events to collect before asking the relay for a backfill, so there's an overlap to stitch on. Higher means a more reliable stitch but a slightly later delayed playhead",
        },
      ),
      numberRow(
        'liveTimingRelayMinBufferedMs',
        relayThresholdRule('liveTimingRelayMinBufferedMs', 100),
        {
          id: 'relay-buffered-time',
          title: 'Relay buffered time (ms)',
          description:
            'The minimum time to keep collecting your own Live Timing before asking the relay for a backfill, on top of the buffered events. The relay caches backfills per second, so fetching too soon can miss the overlap. Waiting a bit makes the stitch reliable',
        },
      ),
      numberRow(
        'liveTimingRelayMinOverlapMatches',
        relayThresholdRule('liveTimingRelayMinOverlapMatches'),
        {
          id: 'relay-overlap-matches',
          title: 'Relay overlap matches',
          description:
            "How many events your feed and the relay backfill must share before adopting the relay's history. If they share fewer, your own timeline is kept instead of stitching across a gap",
        },
      ),
    ]),
    subgroup('circleofdoom', 'Circle of Doom', [
      switchRow('experimentalCircleOfDoomEnabled', {
        id: 'enable-circle-of-doom',
        title: 'Enable Circle of Doom',
        description:
          'Show the Circle of Doom in the additional windows list. It places every driver around one lap by their real time gap. Its display settings then appear under Live Timing',
      }),
    ]),
    subgroup('telemetry-comparison', 'Telemetry Comparison', [
      switchRow('experimentalF1TelemetryComparisonEnabled', {
        id: 'enable-telemetry-comparison',
        title: 'Enable Telemetry Comparison',
        description:
          "Show Telemetry Comparison in the additional windows list. It overlays two laps' speed, pedals and gears so you can see where the time goes. Its display settings then appear under Live Timing",
      }),
    ]),
    subgroup('driver-of-the-day-debug', 'Driver of the Day', [
      row({
        id: 'driver-of-the-day-api-base-url',
        title: 'Poll API base URL',
        description:
          "Points the Driver of the Day poll and vote at another server, for testing against a mock. Leave it empty to use F1's own server",
        configKeys: ['dotdAPIBaseURL'],
        input: (
          <AddressField
            configKey="dotdAPIBaseURL"
            example="http://localhost:4020/v1"
            toStored={(text) => text.trim() || undefined}
          />
        ),
      }),
      switchRow('dotdNudgeOnAnyVideo', {
        id: 'driver-of-the-day-nudge-on-any-video',
        title: 'Nudge on any video',
        description:
          'Shows the Driver of the Day nudge on any video, not only on a live International or F1 Live feed. Use it with the poll API base URL set to a mock to test the nudge on a replay',
      }),
    ]),
  ],
}
