import { getLanguageLabel } from '../../../shared/players/labels.ts'
import { NORMAL_MAX_VOLUME_PERCENT } from '../../../shared/players/volume.ts'
import { PLAYBACK_SPEEDS } from '../shortcuts/steps.ts'
import { getBoostedVolumePercent, setBoostedVolume } from './boostedVolume.ts'
import { CustomFullscreenButton, FULLSCREEN_ELEMENT } from './CustomFullscreenButton.ts'
import type { OpenPlayerInstance } from './playerInstance.ts'
import { shaka } from './shaka.ts'
import { VOLUME_BOOST_ELEMENT, VolumeBoostBar } from './VolumeBoostBar.ts'

type OverlayConfig = shaka.extern.UIConfiguration

export interface OverlayOptions {
  /** Laid over the built-in settings of the overlay. */
  readonly uiConfig?: Partial<OverlayConfig>
  /** Lets the volume go up to 200 %. */
  readonly volumeBoost?: boolean
  /** The player fills a positioned box of a page that scrolls, instead of its window. */
  readonly isInline?: boolean
  readonly playedColor: string
}

const CONTROL_BAR = [
  'play_pause',
  'time_and_duration',
  'spacer',
  'mute',
  'volume',
  'captions',
  'overflow_menu',
  'fullscreen',
]

const OVERLAY_SETTINGS: Partial<OverlayConfig> = {
  overflowMenuButtons: [
    'captions',
    'captions-position',
    'captions-size',
    'quality',
    'language',
    'playback_rate',
    'statistics',
  ],
  playbackRates: [...PLAYBACK_SPEEDS],
  playbackRateSliderMin: 0.1,
  captionsStyles: true,
  captionsFontScaleFactors: [0.5, 0.75, 1, 1.25, 1.5, 2, 3, 4],
  alwaysShowVolumeBar: true,
  showUnbufferedStart: false,
  // Keys, clicks and the context menu belong to the page around the player.
  enableKeyboardPlaybackControls: false,
  enableKeyboardPlaybackControlsInWindow: false,
  customContextMenu: true,
  contextMenuElements: [],
  singleClickForPlayAndPause: false,
  doubleClickForFullscreen: false,
  enableFullscreenOnRotation: false,
  trackLabelFormat: shaka.ui.Overlay.TrackLabelFormat.LANGUAGE_ROLE,
  // Our own labels replace them, and loading the system's language names delays the first frame.
  preferIntlDisplayNames: false,
  // An empty label leaves the overlay's own. The overlay warns of a callback with named parameters.
  customTrackLabel: (...[, track, type]) =>
    type === 'video' ? '' : getLanguageLabel(track.language),
}

const WITHOUT_CONTROLS: Partial<OverlayConfig> = {
  controlPanelElements: [],
  overflowMenuButtons: [],
  addSeekBar: false,
}
// A paused video shows its controls, and it may have been paused from another window. One that was paused while it
// loaded fires no "pause"; one that plays by itself has started by the time of "canplaythrough".
const EVENTS_THAT_NEED_CONTROLS = ['mousemove', 'touchstart', 'keydown', 'pause', 'canplaythrough']

shaka.ui.Controls.registerElement(FULLSCREEN_ELEMENT, {
  create: (parent, controls) => new CustomFullscreenButton(parent, controls),
})
shaka.ui.Controls.registerElement(VOLUME_BOOST_ELEMENT, {
  create: (parent, controls) => new VolumeBoostBar(parent, controls),
})

/**
 * Shows subtitles and the spinner at once, and adds the controls when the user first does something
 * in the window or the video is paused: most players are only watched, and the controls take 5 MB in each.
 */
export function setUpOverlay(
  { ui, uiContainer }: OpenPlayerInstance,
  getOptions: () => OverlayOptions,
  signal: AbortSignal,
): void {
  ui.configure({ ...OVERLAY_SETTINGS, ...WITHOUT_CONTROLS })
  passOnRightClicks(uiContainer, signal)
  const added = new AbortController()
  const options = { capture: true, signal: AbortSignal.any([signal, added.signal]) }
  function addControls({ type, target }: Event): void {
    if (type === 'canplaythrough' && !(target as HTMLMediaElement).paused) return
    added.abort()
    addOverlayControls(ui, getOptions())
  }
  for (const type of EVENTS_THAT_NEED_CONTROLS) window.addEventListener(type, addControls, options)
}

/** The overlay's sliders would move at a press of any mouse button, and let no context menu open. */
function passOnRightClicks(container: HTMLElement, signal: AbortSignal): void {
  const options = { capture: true, signal }
  const isOnSlider = ({ target }: Event) => target instanceof HTMLInputElement
  container.addEventListener(
    'mousedown',
    (event) => {
      if (event.button !== 0 && isOnSlider(event)) event.stopPropagation()
    },
    options,
  )
  container.addEventListener(
    'contextmenu',
    (event) => {
      if (!isOnSlider(event)) return
      event.preventDefault()
      event.stopPropagation()
      container.dispatchEvent(new MouseEvent('contextmenu', event))
    },
    options,
  )
}

function addOverlayControls(
  ui: shaka.ui.Overlay,
  { uiConfig, volumeBoost = false, isInline, playedColor }: OverlayOptions,
): void {
  // Our button fills the screen with the whole window, the overlay's own with the player alone.
  const elements = (uiConfig?.controlPanelElements ?? CONTROL_BAR).map((name) =>
    name === 'fullscreen' && !isInline ? FULLSCREEN_ELEMENT : name,
  )
  ui.configure({
    ...OVERLAY_SETTINGS,
    addSeekBar: true,
    seekBarColors: { played: playedColor },
    ...uiConfig,
    controlPanelElements: swapVolumeElement(elements, volumeBoost),
  })
}

/** Switches the boost of a player that is already playing. */
export function applyVolumeBoost({ ui, video }: OpenPlayerInstance, isBoostOn: boolean): void {
  if (!isBoostOn && getBoostedVolumePercent(video) > NORMAL_MAX_VOLUME_PERCENT) {
    setBoostedVolume(video, NORMAL_MAX_VOLUME_PERCENT)
  }
  const elements = ui.getConfiguration().controlPanelElements
  const controlPanelElements = swapVolumeElement(elements, isBoostOn)
  if (controlPanelElements !== elements) ui.configure({ controlPanelElements })
}

/** Returns `elements` itself when there is nothing to swap. */
function swapVolumeElement(elements: string[], isBoostOn: boolean): string[] {
  const index = elements.indexOf(isBoostOn ? 'volume' : VOLUME_BOOST_ELEMENT)
  return index < 0 ? elements : elements.with(index, isBoostOn ? VOLUME_BOOST_ELEMENT : 'volume')
}
