import GlobalStyles from '@mui/material/GlobalStyles'
import { keyframes } from '@mui/material/styles'
import {
  type HTMLAttributes,
  type Ref,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import { TIME_PATH } from '../../../../shared/maker/time.ts'
import { pickSdkAudioTrack } from '../../../../shared/players/audioLanguages.ts'
import type { PlayerData } from '../../../../shared/players/playerData.ts'
import { services } from '../../../../shared/services.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { GIVE_UP_SETTINGS, type RefusalListeners } from '../../engine/networkRules.ts'
import { OpenVideoPlayer } from '../../engine/OpenVideoPlayer.tsx'
import type { OverlayOptions } from '../../engine/overlay.ts'
import type { OpenPlayerInstance } from '../../engine/playerInstance.ts'
import type { ResumePoint } from '../../engine/resumePoint.ts'
import type { shaka } from '../../engine/shaka.ts'
import { createSegmentSkipper } from '../../engine/streamingRecovery.ts'
import type { AudioTrack } from '../../engine/tracks.ts'
import type { SdkPlayerSource } from '../../sources/sdkSource.ts'
import { createRequestFilter, toPlaybackSource } from './playbackSource.ts'
import { withStartingQuality } from './qualities.ts'
import { installRetries } from './retries.ts'
import { SdkPlayer, type SdkPlayerEvents } from './SdkPlayer.ts'
import { keepSubtitleSettings } from './storedSettings.ts'

interface SdkVideoPlayerProps extends Partial<SdkPlayerEvents>, RefusalListeners {
  /** Gets the engine as soon as it exists, before the source has loaded. */
  ref?: Ref<SdkPlayer | null>
  source: SdkPlayerSource
  /** Read when the engine is created, as are the next two. */
  playerData?: PlayerData
  /** Seconds. */
  targetLatency?: number
  playFromStart?: boolean
  /** Where an earlier engine stood, if this one is to go on from there. */
  resumeAt?: ResumePoint
  objectFit?: 'contain' | 'cover'
  containerProps?: HTMLAttributes<HTMLDivElement>
  uiOptions?: { readonly playbackToggleOverlay?: boolean }
  /** The global under which the engine can be reached from the console. */
  registerPlayerInWindowAs?: string
  /** Only called for a failure that the engine has given up on. */
  onError?(error: unknown): void
}

const STARTUP_BITS_PER_SECOND = 30_000_000
/**
 * How long a live stream that is loading waits for what its server lacks. Skipping the lost segments of several
 * minutes takes half of it.
 */
const LOADING_PATIENCE_MS = 45_000

const CONTROLS: OverlayOptions['uiConfig'] = {
  controlPanelElements: [
    'play_pause',
    'mute',
    'volume',
    'time_and_duration',
    'spacer',
    'picture_in_picture',
    'remote',
    'toggle_stereoscopic',
    'overflow_menu',
    'fullscreen',
  ],
  overflowMenuButtons: [
    'quality',
    'playback_rate',
    'language',
    'captions',
    'captions-size',
    'captions-position',
  ],
}

const lateSpinner = (
  <GlobalStyles
    styles={{
      '#player .shaka-spinner-container': {
        animation: `${keyframes({ from: { visibility: 'hidden' } })} 5s step-end`,
      },
    }}
  />
)

/** Plays one stream over the whole window on the Classic engine, which ends with this component. */
export function SdkVideoPlayer(props: SdkVideoPlayerProps) {
  const { source, playerData = {}, playFromStart = false, targetLatency = 15, resumeAt } = props
  const { registerPlayerInWindowAs: globalName = 'player' } = props
  const { config } = useConfig()
  const priority = config.audioTrackLanguagePriority
  const getHandlers = useEffectEvent(() => props)

  // The ref serves callbacks that run before React has rendered the new engine.
  const engineRef = useRef<SdkPlayer>(null)
  const [engine, setEngine] = useState<SdkPlayer | null>(null)
  useImperativeHandle<SdkPlayer | null, SdkPlayer | null>(props.ref, () => engine, [engine])

  function createEngine(instance: OpenPlayerInstance, signal: AbortSignal): void {
    instance.player.getNetworkingEngine()?.registerRequestFilter(createRequestFilter(source))
    signal.addEventListener('abort', () => setEngine(null))
    keepSubtitleSettings(instance.player)

    const precision = config.targetLatencyPrecision
    const lowLatency = playFromStart ? undefined : { targetLatency, precision }
    const isResumed = resumeAt !== undefined
    const created = new SdkPlayer(instance, { source, lowLatency, isResumed, signal })
    const openedTs = Date.now()
    // While it loads, a stream already asks for segments that it plays much later.
    const isOnAir = () =>
      created.isLive() && (created.isReady() || Date.now() - openedTs < LOADING_PATIENCE_MS)
    const onMissingSegment = createSegmentSkipper(instance.player)
    const removeRetries = installRetries(config.maxStreamingRetries, isOnAir, onMissingSegment)
    signal.addEventListener('abort', removeRetries)
    created.listen(() => ({
      onAudioAdded({ lang }) {
        const preferred = pickSdkAudioTrack(created.getAvailableAudio(), priority)
        console.debug('[player] Audio added', lang, 'preferring', preferred?.lang)
      },
      onVideoQualityAdded({ id }) {
        if (created.isReady() && id === playerData.videoQuality) created.setVideoQuality(id)
      },
    }))
    created.listen(getHandlers)
    Object.assign(window, { [globalName]: created })
    engineRef.current = created
    setEngine(created)
  }

  function start({ video }: OpenPlayerInstance): void {
    if (playerData.mediaSinkId) {
      video.setSinkId(playerData.mediaSinkId).catch(() => {
        console.warn('[player] Cannot set media sink, likely the sink ID is no longer valid')
      })
    }
    engineRef.current?.start()
  }

  function pickAudioTrack(tracks: AudioTrack[]): AudioTrack | undefined {
    const named = tracks.map((track) => ({ track, lang: track.language }))
    const picked = pickSdkAudioTrack(named, priority)?.track
    if (!picked) console.warn("[player] Didn't find any preferred audio track")
    return picked
  }

  return (
    <>
      {lateSpinner}
      <OpenVideoPlayer
        source={toPlaybackSource(source)}
        resumeAt={resumeAt}
        playerData={withStartingQuality(playerData)}
        playerConfig={getPlayerSettings(playFromStart)}
        uiConfig={getControls(source, props.uiOptions)}
        recoversStreaming={false}
        objectFit={props.objectFit}
        containerProps={{ id: 'player', ...props.containerProps }}
        registerPlayerInWindowAs={`${globalName}_base`}
        getDefaultAudioTrack={pickAudioTrack}
        onEngineCreated={createEngine}
        onLoad={start}
        onError={props.onError}
        onConcurrencyError={props.onConcurrencyError}
        onDRMLicenseError={props.onDRMLicenseError}
      />
    </>
  )
}

function getPlayerSettings(playFromStart: boolean) {
  // The time service is the built-in one, wherever the setting `f1rvAPIEndpoint` points.
  const clockSyncUri = playFromStart ? '' : new URL(TIME_PATH, services.f1rvAPIEndpoint).href
  return {
    abr: { defaultBandwidthEstimate: STARTUP_BITS_PER_SECOND },
    streaming: {
      // A request that fails here has already had all of its retries.
      ...GIVE_UP_SETTINGS.streaming,
      // The start of its segment may lie seconds behind the target latency.
      startAtSegmentBoundary: false,
    },
    manifest: { ...GIVE_UP_SETTINGS.manifest, dash: { clockSyncUri } },
  }
}

function getControls(
  { manifest }: SdkPlayerSource,
  { playbackToggleOverlay = false }: SdkVideoPlayerProps['uiOptions'] = {},
): OverlayOptions['uiConfig'] {
  return {
    ...CONTROLS,
    singleClickForPlayAndPause: playbackToggleOverlay,
    // The overlay warns of a callback with named parameters.
    customTrackLabel: (...[, track, type]) => {
      if (!manifest) return ''
      if (type !== 'video') {
        return manifest.getTrackLabel({ lang: track.language })
      }
      const { height, bandwidth: bitrate, frameRate } = track as shaka.extern.VideoTrack
      return manifest.getQualityLabel({ height: height ?? 0, bitrate, frameRate })
    },
  }
}
