import GlobalStyles from '@mui/material/GlobalStyles'
import { keyframes, styled, useTheme } from '@mui/material/styles'
import {
  type CSSProperties,
  type HTMLAttributes,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import 'shaka-player/dist/controls.modern.css'
import { invariant } from '../../../shared/invariant.ts'
import { SLIDER_POSITION_AT_100 } from '../../../shared/players/volume.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { applyVolumeBoost } from './overlay.ts'
import { LOADING_ATTRIBUTE, Playback, type PlaybackOptions } from './playback.ts'
import type { OpenPlayerInstance } from './playerInstance.ts'
import { VOLUME_BOOST_BAR_CLASS, VOLUME_BOOST_COLOR_VARIABLE } from './VolumeBoostBar.ts'

interface OpenVideoPlayerProps extends Omit<PlaybackOptions, 'config' | 'playedColor'> {
  /** Gets the instance as soon as the engine exists, before the source has loaded. */
  ref?: Ref<OpenPlayerInstance | null>
  /** Told at the same moments as `ref`, for a page that must react when the engine comes or goes. */
  onInstanceChange?: (instance: OpenPlayerInstance | null) => void
  containerProps?: HTMLAttributes<HTMLDivElement>
  objectFit?: CSSProperties['objectFit']
  autoPlay?: boolean
}

const OPEN_MENU = ':is(.shaka-overflow-menu, .shaka-settings-menu):not(.shaka-hidden)'
/** Above the pills, below dialogs. */
const ABOVE_PAGE_CONTROLS = 1100

const FADING_PARTS = [
  '.shaka-scrim-container',
  '.shaka-seek-bar-container',
  '.shaka-overflow-menu',
  '.shaka-settings-menu',
  '.shaka-statistics-container',
  '.shaka-ad-statistics-container',
  '.shaka-controls-button-panel',
  '.shaka-big-buttons-container > *',
]

const turn = keyframes({ to: { rotate: '1turn' } })

// The overlay adds classes of its own, which React would wipe if this one ever changed: whatever
// varies goes through `style`.
const Container = styled('div')({
  width: '100vw',
  height: '100vh',
  maxWidth: '100vw',
  maxHeight: '100vh',
  '&&': { fontFamily: 'inherit' },
  '& video': { width: '100%', height: '100%', objectPosition: 'center' },
  '& .shaka-no-propagation': { WebkitAppRegion: 'no-drag' },
  // The overlay places its menu itself, under the page's buttons.
  '& .shaka-overflow-menu': { right: '90px !important' },
  [`& .shaka-controls-container:has(${OPEN_MENU})`]: { zIndex: ABOVE_PAGE_CONTROLS },
  // The overlay's own spinner is painted anew for each frame, which costs more than playing does.
  '& .shaka-spinner': {
    boxSizing: 'border-box',
    width: 50,
    height: 50,
    border: '8px solid rgba(255, 255, 255, 0.5)',
    borderTopColor: 'white',
    borderRadius: '50%',
    animation: `${turn} 1s steps(16) infinite`,
    '& svg': { display: 'none' },
  },
  // The overlay shows it only once the manifest has been read, which may take seconds.
  [`&[${LOADING_ATTRIBUTE}] .shaka-spinner-container`]: { display: 'flex !important' },
  '& .shaka-statistics-container': { top: 50 },
  // The browser's own ring is dark blue, and lost on a dark picture.
  '& .shaka-keyboard-navigation :is(button, input):focus': {
    outline: '2px solid white',
    outlineOffset: -2,
  },
  [`& :is(${FADING_PARTS.join()})`]: { transitionDuration: '0.2s' },
  // Too narrow a bar loses its left end, and the play button with it.
  '@media (width < 475px)': {
    '& .shaka-controls-button-panel': { '--shaka-icon-size': '32px' },
    '& .shaka-controls-button-panel > *': { flexShrink: 0 },
    '&& .shaka-current-time': {
      flexShrink: 1,
      overflow: 'hidden',
      textOverflow: 'ellipsis',
      whiteSpace: 'nowrap',
    },
    '&& .shaka-spacer': { width: 0, padding: 0 },
    '& .shaka-overflow-menu': { right: '8px !important' },
  },
  [`&& .${VOLUME_BOOST_BAR_CLASS}`]: {
    width: `${Math.round(100 / SLIDER_POSITION_AT_100)}px !important`,
    '@media (width < 475px)': { width: '20vw !important' },
    '&::after': {
      content: '""',
      position: 'absolute',
      top: 'calc(50% - 5px)',
      left: `calc(${100 * SLIDER_POSITION_AT_100}% - 1px)`,
      width: 2,
      height: 10,
      background: 'white',
      pointerEvents: 'none',
    },
  },
})

const INLINE_STYLE: CSSProperties = {
  position: 'absolute',
  width: '100%',
  height: '100%',
  isolation: 'isolate',
}

const noScrollBars = <GlobalStyles styles={{ html: { overflow: 'hidden' } }} />

/** Plays one stream over the whole window, with the engine's control overlay. */
export function OpenVideoPlayer({
  ref,
  onInstanceChange,
  containerProps,
  objectFit = 'contain',
  autoPlay = true,
  ...options
}: OpenVideoPlayerProps) {
  const { config } = useConfig()
  const { palette } = useTheme()
  const { containerRef, videoRef, instance } = usePlayback({
    ...options,
    config,
    playedColor: palette.secondary.main,
  })
  useImperativeHandle<OpenPlayerInstance | null, OpenPlayerInstance | null>(ref, () => instance, [
    instance,
  ])

  const announceInstance = useEffectEvent((current: OpenPlayerInstance | null) =>
    onInstanceChange?.(current),
  )
  useEffect(() => {
    if (!instance) return
    announceInstance(instance)
    return () => announceInstance(null)
  }, [instance])

  const { volumeBoost = false } = options
  useEffect(() => {
    if (instance) applyVolumeBoost(instance, volumeBoost)
  }, [instance, volumeBoost])

  const preservesPitch = !config.experimentalPlayerResampleOnSpeedChange
  useEffect(() => {
    if (instance) instance.video.preservesPitch = preservesPitch
  }, [instance, preservesPitch])

  const style = {
    [VOLUME_BOOST_COLOR_VARIABLE]: palette.warning.main,
    ...(options.isInline && INLINE_STYLE),
    ...containerProps?.style,
  }
  return (
    <Container {...containerProps} ref={containerRef} style={style}>
      {!options.isInline && noScrollBars}
      {/* biome-ignore lint/a11y/useMediaCaption: the engine draws the stream's subtitles */}
      <video
        ref={videoRef}
        autoPlay={autoPlay}
        style={{ objectFit, filter: config.redactContent ? 'blur(20px)' : undefined }}
      />
    </Container>
  )
}

/** Gives every source an engine of its own, once the one before has let go of the elements. */
function usePlayback(options: PlaybackOptions) {
  const containerRef = useRef<HTMLDivElement>(null)
  const videoRef = useRef<HTMLVideoElement>(null)
  const previousStop = useRef<Promise<void>>(undefined)
  const [instance, setInstance] = useState<OpenPlayerInstance | null>(null)
  const getOptions = useEffectEvent(() => options)

  const { src, startTime, mimeType } = options.source
  useEffect(() => {
    const [container, video] = [containerRef.current, videoRef.current]
    invariant(container && video, 'video is null')

    let isWanted = true
    let playback: Playback | undefined
    const started = Promise.resolve(previousStop.current).then(() => {
      if (!isWanted) return
      playback = new Playback(container, video, getOptions)
      setInstance(playback.instance ?? null)
    })
    return () => {
      isWanted = false
      setInstance(null)
      previousStop.current = started.then(() => playback?.stop())
    }
  }, [src, startTime, mimeType])

  return { containerRef, videoRef, instance }
}
