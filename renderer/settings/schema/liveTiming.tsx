/*
 * Declares the Live Timing part of the settings as plain data: one exported section object whose
 * subgroups hold rows, each tying a visible control to a config key. The option lists and the
 * dialog are prepared first as module constants, because the object uses them as soon as it is
 * evaluated. The graph and lap-switch choices are derived from the telemetry comparison's own
 * vocabulary, so the settings follow that code instead of keeping a second list. Nothing here
 * reads or writes a config value; the row helpers and input components receive the key names and
 * work from those.
 */
import TimerOutlined from '@mui/icons-material/TimerOutlined'
import {
  TelemetryTrackMapCarSizeInput,
  TelemetryTrackMapTrackSizeInput,
  TRACK_MAP_SIZE_RULE,
} from '../../components/track-map/sizeInputs.tsx'
import {
  CURRENT_LAP_SWITCH_LABELS,
  CURRENT_LAP_SWITCH_POINTS,
  toCurrentLapSwitch,
} from '../../live-timing/telemetry-comparison/lapVocabulary.ts'
import { telemetryComparisonPanels } from '../../live-timing/telemetry-comparison/panels.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { DialogButton } from '../editors/buttons.tsx'
import { MultipleChoice, PlainChoiceList } from '../editors/choices.tsx'
import { LOOKAHEAD_RULE, OPACITY_RULE, TRACE_REFRESH_RULE } from '../editors/numberRules.ts'
import { TrackMapTransparencySwitch } from '../editors/switches.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { choiceRow, featureSubgroup, numberRow, row, subgroup, switchRow } from './rows.tsx'

/**
 * The dynamic import is wrapped in an arrow function, so evaluating this line does not by itself
 * request the dialog's module; that happens when the function is called. A static import at the
 * top would instead tie the dialog's code to the loading of the settings schema. The export name
 * is passed as a string in the second call, so renaming the component in its module means changing
 * that string as well as the constant. The result goes to DialogButton as a component, not as a
 * rendered element.
 */
const LiveTimingLayoutsDialog = codeGroup(
  () => import('../../timing-layouts/LiveTimingLayoutsDialog.tsx'),
)('LiveTimingLayoutsDialog')

/**
 * The `as const` keeps each value as the literal type 'top' or 'bottom' and makes the list
 * read-only. Without it both values would widen to string, and a check against a narrower config
 * type could no longer tell a valid position from a misspelt one. The values are the identifiers
 * handed to the on-board position row, while the labels are display text: rewording 'Top of the
 * window' is harmless to stored settings, but changing 'top' is a change to the setting's
 * vocabulary.
 */
const ALIGNMENT_OPTIONS = [
  { value: 'top', label: 'Top of the window' },
  { value: 'bottom', label: 'Bottom of the window' },
] as const

/**
 * Turns each comparison panel into a choice, with the panel's key as the value and the label
 * unchanged; other panel fields are dropped. A panel { key: 'a', label: 'A' } becomes { value:
 * 'a', label: 'A' }. The map keeps the order of the source list and runs once when the module
 * loads, so a panel added there appears here without an edit. Both the hidden-graphs row and the
 * graph-order row use this same array, so it must not be changed in place for one of them.
 * Renaming a panel key also changes the value these two settings work with.
 */
const GRAPH_OPTIONS = telemetryComparisonPanels.map(({ key, label }) => ({ value: key, label }))

/**
 * Builds one choice for each switch point, in the order of the points list, and looks its text up
 * by the point itself. The points decide what is offered and the label table only supplies
 * wording: an extra label without a point adds no choice, while a point without a label would give
 * a choice whose label is undefined. The matching row also passes toCurrentLapSwitch as its
 * normaliser, which comes from the same vocabulary module. A new switch point therefore has to be
 * handled in all three: the points, the labels and the normaliser.
 */
const LAP_SWITCH_OPTIONS = CURRENT_LAP_SWITCH_POINTS.map((value) => ({
  value,
  label: CURRENT_LAP_SWITCH_LABELS[value],
}))

/**
 * The nested arrays fix the order of subgroups and of rows within them, so moving an entry is a
 * change to the layout data, not just a tidy-up. The whole object is built once at module load,
 * including its JSX. Those elements are only descriptions at that point; their components run when
 * something renders them. For the same reason no row here can depend on a runtime value such as
 * the platform unless the section becomes a function, or the row's own input component deals with
 * it.
 */
export const liveTimingSection: SettingsSection = {
  id: 'livetiming',
  group: 'watching',
  title: 'Live Timing',
  description: 'What the Live Timing windows show and how they behave',
  icon: <TimerOutlined fontSize="small" />,
  settings: [
    subgroup('timing-screen', 'Timing screen', [
      row({
        id: 'live-timing-layouts',
        title: 'Live Timing layouts',
        description: 'Edit your Live Timing layouts',
        keywords: ['tabs', 'arrange'],
        configKeys: ['liveTimingLayouts'],
        input: (
          <DialogButton dialog={LiveTimingLayoutsDialog}>Change Live Timing layouts</DialogButton>
        ),
      }),
      switchRow('telemetryHeaderScrollable', {
        id: 'scrollable-header',
        title: 'Scrollable header',
        description:
          'If you want the Live Timing header to be scrollable (which is useful on smaller screens), turn this on',
      }),
      switchRow('liveTimingShowTrackTime', {
        id: 'track-time',
        title: 'Track time',
        description: 'Show the local time at the track in the Live Timing header',
        keywords: ['clock', 'timezone', 'local time'],
      }),
      switchRow('telemetryShowPopoutWindowDialogOnStart', {
        id: 'popout-window-dialog',
        title: 'Show the popout window dialog when opening Live Timing',
        description:
          "When enabled, shows a dialog when you first open the Live Timing window asking which other windows you'd like to open",
      }),
      switchRow('liveTimingLayoutsShowTabList', {
        id: 'layouts-tab-list',
        title: 'Show Live Timing layouts tab list',
        description:
          'If turned off, the tab list at the top of the Live Timing page will be hidden. Tip: you can press "T" on the Live Timing page to toggle it',
      }),
      switchRow('telemetryShowBestSectors', {
        id: 'show-best-sectors',
        title: 'Show best sector times',
        description:
          'If you want to see the best sector times for each driver under their last sector times, turn this on',
      }),
      switchRow('liveTimingHotLapDimming', {
        id: 'hot-lap-dimming',
        title: "Dim drivers who aren't on a hot lap",
        description:
          "Fades out drivers who aren't setting a timed lap (in the pits, on an out-lap, or well off their personal best), so the cars on a flying lap stand out. Works in practice and qualifying; in a race every green-flag lap counts as timed, so nobody is faded.",
        keywords: ['fade', 'flying lap', 'qualifying'],
      }),
      switchRow('telemetryShowCarTelemetry', {
        id: 'show-car-telemetry',
        title: 'Show car telemetry',
        description: 'Shows DRS, speed, gear and RPM in the Live Timing table and overlay',
      }),
      switchRow('telemetryTeamRadioEnabled', {
        id: 'team-radio',
        title: 'Show Team Radio captures',
        description: 'Shows Team Radio captures on the Live Timing page',
        keywords: ['driver radio', 'audio'],
      }),
    ]),
    subgroup('animations', 'Animations', [
      switchRow('telemetryAnimateSpeedometer', {
        id: 'animate-speedometer',
        title: 'Animate speedometer',
        description:
          'By default, animations are turned off, as they may induce frame drops when you have several streams running. If your computer can handle it, you can enable it here',
        keywords: ['performance'],
      }),
      switchRow('telemetryAnimateSpeed', {
        id: 'animate-speed',
        title: 'Animate speed in Live Timing',
        description:
          'If you want the speed in the timing overlay to animate when it changes, turn this on (may affect performance)',
        keywords: ['performance'],
      }),
    ]),
    subgroup('onboard', 'On-board camera', [
      numberRow('obcTimingTransparency', OPACITY_RULE, {
        id: 'onboard-telemetry-opacity',
        title: 'On-board camera telemetry opacity',
        description: 'Determines how opaque the background of the on-board camera telemetry is',
        keywords: ['obc', 'transparency'],
      }),
      numberRow('obcSpeedometerTransparency', OPACITY_RULE, {
        id: 'onboard-speedometer-opacity',
        title: 'On-board camera speedometer opacity',
        description: 'Determines how opaque the background of the on-board camera speedometer is',
        keywords: ['obc', 'transparency'],
      }),
      switchRow('obcTimingBlur', {
        id: 'onboard-telemetry-blur',
        title: 'On-board camera telemetry blur',
        description: 'Blurs the background of the on-board camera telemetry',
        keywords: ['obc'],
      }),
      choiceRow('obcTimingAlignment', ALIGNMENT_OPTIONS, {
        id: 'onboard-telemetry-position',
        title: 'On-board camera telemetry position',
        description:
          "Determines if the telemetry should be at the top or bottom of the window. Note: this may interfere with the player's UI",
        keywords: ['obc', 'alignment'],
      }),
    ]),
    subgroup('racecontrol', 'Race Control Messages', [
      switchRow('showRaceControlMessagesInTrackTimezone', {
        id: 'race-control-track-timezone',
        title: 'Show Race Control Messages in track timezone',
        description:
          "When enabled, Ravelton will attempt to adjust the timezone so the times shown are in the timezone of the track. This doesn't work flawlessly yet",
        keywords: ['rcm'],
      }),
      switchRow('telemetryHideRCMInMain', {
        id: 'hide-race-control-in-main-window',
        title: 'Hide Race Control Messages in main window',
        description:
          'Turn this on if you usually pop out the Race Control Messages, to prevent notifications from being played twice',
        keywords: ['rcm'],
      }),
      switchRow('telemetryRCMAudioNotificationEnabled', {
        id: 'race-control-sound',
        title: 'Race Control Message audio notification',
        description:
          'When enabled, Ravelton will play an audio notification when new Race Control Messages come in',
        keywords: ['rcm', 'sound', 'alert'],
      }),
      switchRow('telemetryRCMHideBlueFlags', {
        id: 'hide-blue-flags',
        title: 'Hide blue flags in Race Control Messages',
        description: 'When enabled, messages for blue flags are hidden and will not notify you',
        keywords: ['rcm'],
      }),
    ]),
    subgroup('trackmap', 'Track Map', [
      row({
        id: 'track-map-transparency',
        title: 'Track Map transparency',
        description: 'If you want the Track Map to be transparent and always on top, turn this on',
        keywords: ['overlay', 'always on top'],
        configKeys: ['telemetryTrackMapTransparent'],
        input: <TrackMapTransparencySwitch />,
      }),
      switchRow('telemetryTrackMapAnimateCars', {
        id: 'track-map-animate-cars',
        title: 'Animate cars on track',
        description:
          "If your computer can't handle the animation of the cars, you can toggle this off for a performance gain",
        keywords: ['performance'],
      }),
    ]),
    subgroup('trackmap-layers', 'Track Map layers', [
      switchRow('telemetryTrackMapShowCornerNumbersLayer', {
        id: 'track-map-corner-numbers',
        title: 'Show corner numbers on Track Map',
        description:
          'Shows the corners marked with their corner number on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowMarshalLightLayer', {
        id: 'track-map-marshal-lights',
        title: 'Show marshal light post numbers on Track Map',
        description:
          'Shows the marshal light posts marked with their post number on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowMarshallingSectorLayer', {
        id: 'track-map-marshalling-sectors',
        title: 'Show marshalling sectors on Track Map',
        description:
          'Shows the marshalling sectors, coloured by flag status, on the Track Map if available',
        keywords: ['flags', 'yellow'],
      }),
      switchRow('telemetryTrackMapShowFinishLineLayer', {
        id: 'track-map-finish-line',
        title: 'Show start/finish line on Track Map',
        description: 'Shows the start/finish line on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowDRSZonesLayer', {
        id: 'track-map-drs-zones',
        title: 'Show DRS zones on Track Map',
        description: 'Shows the DRS zones on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowDRSDetectionPointsLayer', {
        id: 'track-map-drs-detection-points',
        title: 'Show DRS detection points on Track Map',
        description: 'Shows the DRS detection points on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowStraightModeZonesLayer', {
        id: 'track-map-straight-mode-zones',
        title: 'Show straight mode zones on Track Map',
        description: 'Shows the straight mode zones on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowOvertakeModeLayer', {
        id: 'track-map-overtake-mode-points',
        title: 'Show overtake mode detection points on Track Map',
        description: 'Shows the overtake mode detection points on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowSpeedTrapLayer', {
        id: 'track-map-speed-trap',
        title: 'Show speed trap on Track Map',
        description: 'Shows the speed trap on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowTrackSectorsLayer', {
        id: 'track-map-track-sectors',
        title: 'Show track sectors on Track Map',
        description: 'Shows the track sectors on the Track Map if available',
      }),
      switchRow('telemetryTrackMapShowPitLaneLayer', {
        id: 'track-map-pit-lane',
        title: 'Show pit lane on Track Map',
        description: 'Shows the pit lane on the Track Map if available',
      }),
    ]),
    subgroup('trackmap-sizes', 'Track Map sizes', [
      row({
        id: 'track-map-car-size',
        title: 'Size of the car on the Track Map',
        description: 'Relative size unit of the car on the Track Map',
        keywords: ['scale', 'dot'],
        configKeys: ['telemetryTrackMapCarSize'],
        input: <TelemetryTrackMapCarSizeInput />,
      }),
      row({
        id: 'track-map-track-size',
        title: 'Size of the track itself on the Track Map',
        description: 'Relative size unit of the track itself on the Track Map',
        keywords: ['scale', 'width', 'line'],
        configKeys: ['telemetryTrackMapTrackSize'],
        input: <TelemetryTrackMapTrackSizeInput />,
      }),
      numberRow('telemetryTrackMapCornerNumberSize', TRACK_MAP_SIZE_RULE, {
        id: 'track-map-corner-number-size',
        title: 'Size of the corner numbers on the Track Map',
        description: 'Relative size unit of the corner numbers on the Track Map',
        keywords: ['scale', 'font'],
      }),
      numberRow('telemetryTrackMapMarshalLightSize', TRACK_MAP_SIZE_RULE, {
        id: 'track-map-marshal-light-size',
        title: 'Size of the marshal light panels on the Track Map',
        description: 'Relative size unit of the marshal light panels on the Track Map',
        keywords: ['scale'],
      }),
      numberRow('telemetryTrackMapMarshalSectorSize', TRACK_MAP_SIZE_RULE, {
        id: 'track-map-marshal-sector-size',
        title: 'Size of the marshal sector highlights on the Track Map',
        description: 'Relative size unit of the marshal sector highlights on the Track Map',
        keywords: ['scale'],
      }),
    ]),
    featureSubgroup('experimentalCircleOfDoomEnabled', 'circleofdoom', 'Circle of Doom', [
      switchRow('circleOfDoomClockwise', {
        id: 'circle-of-doom-clockwise',
        title: 'Clockwise by default',
        description:
          'New Circle of Doom windows run clockwise. You can flip each window separately',
        keywords: ['direction'],
      }),
      switchRow('circleOfDoomShowCornerNumbers', {
        id: 'circle-of-doom-corner-numbers',
        title: 'Show corner numbers',
        description: 'Show corner ticks and numbers around the ring',
      }),
      switchRow('circleOfDoomShowPitLane', {
        id: 'circle-of-doom-pit-lane',
        title: 'Show pit lane',
        description: 'Draw the pit lane as an inner arc with its entry and exit marked on the ring',
      }),
      switchRow('circleOfDoomShowPitWindow', {
        id: 'circle-of-doom-pit-window',
        title: 'Show pit window',
        description:
          "When you pick a driver, highlight the track about 30 seconds ahead of and behind them, so you can see who they'd rejoin among if they pitted now",
        keywords: ['pit stop', 'rejoin'],
      }),
      switchRow('circleOfDoomPositionRefinement', {
        id: 'circle-of-doom-smooth-motion',
        title: 'Smooth motion from car positions',
        description:
          "Refines movement between timing points using car telemetry. Placement accuracy doesn't depend on it",
      }),
      numberRow('circleOfDoomLookaheadSeconds', LOOKAHEAD_RULE, {
        id: 'circle-of-doom-lookahead',
        title: 'Extra lookahead',
        description:
          "Extra seconds of timing data the ring reads ahead, so it more often knows the next timing point a car is heading for and can glide straight to it. On a replay this has no downside. Live only has data up to your live timing delay, so a higher value only helps there if you've set a delay",
        keywords: ['delay'],
      }),
    ]),
    featureSubgroup(
      'experimentalF1TelemetryComparisonEnabled',
      'telemetry-comparison',
      'Telemetry Comparison',
      [
        switchRow('liveTimingTelemetryShowConfidenceNotes', {
          id: 'telemetry-comparison-lap-notes',
          title: 'Show lap notes in full',
          description:
            "Show notes about laps with unreliable data (a frozen feed, a lap that doesn't line up with the corners) as text above the graphs. Off puts them behind an icon you can hover, so the graphs don't jump when a note appears",
          keywords: ['confidence', 'warnings'],
        }),
        row({
          id: 'telemetry-comparison-hidden-graphs',
          title: 'Hidden graphs',
          description:
            'Graphs a new Telemetry Comparison window starts with hidden. You can still show or hide them per window from the Chart settings menu. At least one graph is always shown',
          keywords: ['charts', 'panels'],
          configKeys: ['liveTimingTelemetryHiddenPanels'],
          input: (
            <MultipleChoice
              configKey="liveTimingTelemetryHiddenPanels"
              options={GRAPH_OPTIONS}
              placeholder="None hidden"
            />
          ),
        }),
        row({
          id: 'telemetry-comparison-graph-order',
          title: 'Graph order',
          description:
            'Graphs a new window shows at the top, in the order you pick them. The rest follow in their default order',
          keywords: ['charts', 'panels'],
          configKeys: ['liveTimingTelemetryPanelOrder'],
          input: (
            <MultipleChoice
              configKey="liveTimingTelemetryPanelOrder"
              options={GRAPH_OPTIONS}
              placeholder="Default order"
            />
          ),
        }),
        switchRow('liveTimingTelemetryAxisValuesInGutter', {
          id: 'telemetry-comparison-axis-values',
          title: 'Axis values beside the graphs',
          description:
            'Put the axis values in a column next to the graphs instead of over the traces. The graphs get a little narrower',
          keywords: ['gutter', 'labels'],
        }),
        row({
          id: 'telemetry-comparison-lap-switch',
          title: 'When Current lap switches',
          description:
            'How far into a new lap a driver has to be before Current lap switches to it. Based on their own last lap, so it means the same thing at every circuit',
          configKeys: ['liveTimingTelemetryCurrentLapSwitch'],
          input: (
            <PlainChoiceList
              configKey="liveTimingTelemetryCurrentLapSwitch"
              options={LAP_SWITCH_OPTIONS}
              normalize={toCurrentLapSwitch}
              minWidth={240}
            />
          ),
        }),
        switchRow('liveTimingTelemetryCurrentLapWaitForBoth', {
          id: 'telemetry-comparison-wait-for-both',
          title: 'Wait until both cars are on the new lap',
          description:
            'Switch both sides to the new lap together, once both cars are far enough in. Off switches each side on its own, so they can be a few seconds apart around the line',
        }),
        numberRow('liveTimingTelemetryTraceRefreshMs', TRACE_REFRESH_RULE, {
          id: 'telemetry-comparison-trace-refresh',
          title: 'Trace refresh (ms)',
          description:
            'How often a lap in progress is redrawn. Lower updates it sooner but uses more CPU. Between 100 and 4000',
          keywords: ['performance', 'cpu'],
        }),
      ],
    ),
    featureSubgroup('experimentalF1RaceTraceEnabled', 'racetrace', 'Vara Zadev', [
      switchRow('liveTimingF1RaceTraceTrackStatusBands', {
        id: 'race-trace-safety-car-laps',
        title: 'Highlight safety car and VSC laps',
        description:
          'Shades the laps run under a safety car or VSC. You can also turn it off in each Vara Zadev window',
        keywords: ['track status', 'virtual safety car'],
      }),
    ]),
    subgroup('session-clock', 'Session clock', [
      switchRow('experimentalLiveTimingDisableLiveDelayCorrection', {
        id: 'disable-live-delay-correction',
        title: 'Disable live delay correction',
        description:
          "You should probably leave this off unless you know what you're doing. If your session clock is going crazy, you can try enabling this to see if it helps",
        keywords: ['session clock', 'sync'],
        experimental: true,
      }),
    ]),
  ],
}
