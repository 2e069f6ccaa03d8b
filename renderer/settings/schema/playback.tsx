/*
 * Describes the playback settings as a single data object, from the choice of player through
 * latency and buffering to Live Sync. Most rows are just a config key plus text passed to a helper
 * that supplies the control, while the play-from-start and setups rows bring their own input. The
 * player choices and the warning text are constants defined ahead of the object because it uses
 * them while the module loads. Titles and descriptions may be JSX as well as strings, which is how
 * a warning icon and keyboard keys end up inside the text.
 */
import PlayCircleOutlined from '@mui/icons-material/PlayCircleOutlined'
import WarningAmber from '@mui/icons-material/WarningAmber'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { PlayFromStartSwitch } from '../../components/content/PlayFromStartSwitch.tsx'
import { KeyboardKey } from '../../main_window/kit/KeyboardKey.tsx'
import { DialogButton } from '../editors/buttons.tsx'
import { BASE_LATENCY_RULE, BUFFER_RULE, LATENCY_PRECISION_RULE } from '../editors/numberRules.ts'
import { SetupsDialog } from '../editors/SetupsDialog.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { choiceRow, numberRow, row, subgroup, switchRow } from './rows.tsx'

/**
 * The values come from the PlayerType enumeration, so the list follows the enumeration if its
 * underlying values change. The version numbers exist only in the labels, yet other texts rely on
 * them: the player description speaks of V1 and V2, and the volume row of player V2. Renumbering a
 * label means updating those sentences too.
 */
const PLAYER_OPTIONS = [
  { value: PlayerType.COMMERCIAL, label: 'Classic (v1)' },
  { value: PlayerType.OPEN, label: 'Open (v2)' },
] as const

/**
 * Shown as the tooltip of the warning icon in the play-from-start title. The row's description
 * says nearly the same in its own string, so a change to the affected features has to be made in
 * both. Because it is a plain string, the MUI Tooltip also uses it as the accessible label of the
 * icon button, which has no text of its own; replacing it with JSX would lose that label.
 */
const PLAY_FROM_START_WARNING =
  "When enabled, Live Sync, target latency, Live Timing and other features will be unavailable or won't work as expected"

/**
 * The icon button in the play-from-start title has no click handler and is there as a hover and
 * focus target for the tooltip. Its negative vertical margin offsets the button's padding so the
 * title line grows less: with MUI's default 8px spacing, -0.5 is -4px above and below, 8px in
 * total. In the Live Sync description, the {' '} before the first key is needed because JSX drops
 * whitespace at a line break, which would join "the" to the key.
 */
export const playbackSection: SettingsSection = {
  id: 'playback',
  group: 'watching',
  title: 'Playback',
  description: 'The video player, setups, latency and buffering',
  icon: <PlayCircleOutlined fontSize="small" />,
  settings: [
    subgroup('player', 'Player', [
      choiceRow('playerType', PLAYER_OPTIONS, {
        id: 'player-version',
        title: 'Player version',
        description:
          'Choose which video player to use. V2 is the newer player; switch back to V1 if you run into playback problems',
        keywords: ['classic', 'open'],
      }),
      row({
        id: 'play-from-start',
        title: (
          <>
            Play livestreams from start
            <Tooltip title={PLAY_FROM_START_WARNING}>
              <IconButton size="small" color="warning" sx={{ ml: 0.5, my: -0.5 }}>
                <WarningAmber fontSize="inherit" />
              </IconButton>
            </Tooltip>
          </>
        ),
        description:
          "If enabled, live content will default to playing from the start. Live Sync, target latency, Live Timing and other features will then be unavailable or won't work as expected",
        keywords: ['beginning', 'rewind'],
        configKeys: ['playFromStart'],
        input: <PlayFromStartSwitch />,
      }),
      switchRow('limitPlaybackResolutionToWindowSize', {
        id: 'limit-resolution',
        title: 'Limit playback resolution to window size',
        description:
          'If enabled, the video player will not use a resolution higher than the window size',
        keywords: ['quality', 'performance', 'bandwidth'],
      }),
      switchRow('playerVolumeBoostEnabled', {
        id: 'volume-boost',
        title: 'Allow volume above 100%',
        description:
          'Lets player V2 go up to 200% for quiet onboards and streams. Turning this off puts any player above 100% back to 100%',
        keywords: ['audio', 'louder', 'sound', 'boost', 'gain'],
      }),
      switchRow('disableMediaKeys', {
        id: 'disable-media-keys',
        title: 'Disable media key handling',
        description:
          'Toggle on or off media key handling (requires restart). When enabled, media keys will not play/pause the video',
        keywords: ['keyboard', 'play pause'],
      }),
      switchRow('experimentalPlayerResampleOnSpeedChange', {
        id: 'resample-audio-on-speed-change',
        title: 'Resample audio when player speed changes',
        description:
          "Try this if you hear a click or pop when a player speeds up or slows down to stay in sync. The click should go away, but the audio changes pitch whenever the player isn't at normal speed. This includes speeds you pick from the playback speed menu",
        keywords: ['audio', 'click', 'pop', 'pitch', 'sound'],
        experimental: true,
      }),
    ]),
    subgroup('setups', 'Setups', [
      row({
        id: 'setups',
        title: 'Setups',
        description: 'Edit/reorder your Setups',
        keywords: ['saved windows', 'layout'],
        input: <DialogButton dialog={SetupsDialog}>Change setups</DialogButton>,
      }),
    ]),
    subgroup('latency', 'Latency', [
      numberRow('baseTargetLatency', BASE_LATENCY_RULE, {
        id: 'base-latency',
        title: 'Default base latency',
        description:
          'Sets the base value for the target latency used in live broadcasts. Setting this to something really low (<15s) may result in unstable playback. Updating this setting only applies to newly opened streams, not to streams that are already open',
        keywords: ['delay', 'sync'],
      }),
      numberRow('targetLatencyPrecision', LATENCY_PRECISION_RULE, {
        id: 'latency-precision',
        title: 'Target latency precision',
        description:
          'Determines the precision for syncing to the target latency. Higher values will result in more stable playback, but may result in a higher latency difference across players. Lower values will result in a lower latency difference across players, but may result in more unstable playback. Updating this setting only applies to newly opened streams, not to streams that are already open',
        keywords: ['delay', 'sync'],
      }),
      switchRow('latencySeekToCatchUp', {
        id: 'skip-ahead-to-catch-up',
        title: 'Skip ahead to catch up',
        description:
          "When a live stream falls far behind its target latency, jump ahead to catch up. Turn this off to speed up playback instead, so it catches up gradually and you don't miss anything. Syncing players always jumps",
        keywords: ['delay', 'sync', 'latency', 'seek'],
      }),
    ]),
    subgroup('buffers', 'Buffers', [
      numberRow('forwardBufferDurationSeconds', BUFFER_RULE, {
        id: 'forward-buffer',
        title: 'Forward buffer duration',
        description: 'Determines how much the app will buffer ahead of the current time',
        keywords: ['buffering', 'stutter'],
      }),
      numberRow('backwardBufferDurationSeconds', BUFFER_RULE, {
        id: 'backward-buffer',
        title: 'Backward buffer duration',
        description: 'Determines how much past content the app will keep buffered',
        keywords: ['buffering', 'memory'],
      }),
    ]),
    subgroup('livesync', 'Live Sync', [
      switchRow('experimentalLiveSyncEnabled', {
        id: 'live-sync',
        title: 'Enable Live Sync',
        description: (
          <>
            Toggle on or off Live Sync mode, which attempts to live-sync when you press the{' '}
            <KeyboardKey>s</KeyboardKey> key in players during live streams. If this doesn't work,
            you need to press <KeyboardKey>r</KeyboardKey> in each player to reset the live latency
            targets
          </>
        ),
        keywords: ['synchronise', 'synchronize', 'latency'],
        experimental: true,
      }),
      switchRow('experimentalLiveSyncCorrectLiveTimingDrift', {
        id: 'live-sync-drift-correction',
        title: 'Live Timing drift correction',
        description:
          "Enabled by default, but here so you can turn it off if this causes issues. This attempts to make Live Sync closer, but it's still experimental",
        keywords: ['synchronise', 'synchronize'],
        experimental: true,
      }),
    ]),
  ],
}
