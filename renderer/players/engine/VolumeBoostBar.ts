import { invariant } from '../../../shared/invariant.ts'
import {
  NORMAL_MAX_VOLUME_PERCENT,
  SLIDER_POSITION_AT_100,
  sliderToVolumePercent,
  volumePercentToSlider,
} from '../../../shared/players/volume.ts'
import { getBoostedVolumePercent, setBoostedVolume, VOLUME_EVENTS } from './boostedVolume.ts'
import { shaka } from './shaka.ts'

export const VOLUME_BOOST_ELEMENT = 'f1rv_volume_boost'
export const VOLUME_BOOST_BAR_CLASS = 'f1rv-volume-boost-bar-container'
export const VOLUME_BOOST_COLOR_VARIABLE = '--f1rv-volume-boost-color'

const STEPS = 1000
const BOOST_COLOR = `var(${VOLUME_BOOST_COLOR_VARIABLE}, rgb(255, 167, 38))`

/** The overlay's volume bar, going on to 200 %. */
export class VolumeBoostBar extends shaka.ui.RangeElement {
  readonly #media: HTMLMediaElement

  constructor(parent: HTMLElement, controls: shaka.ui.Controls) {
    const containerClasses = ['shaka-volume-bar-container', VOLUME_BOOST_BAR_CLASS]
    super(parent, controls, containerClasses, ['shaka-volume-bar'])
    // In Chromium `this.video` is a proxy for casting, and the boost is kept for the element itself.
    const media = controls.getLocalVideo()
    invariant(media, 'The overlay has no media element')
    this.#media = media
    this.setRange(0, STEPS)
    this.bar.ariaLabel = 'Volume'

    this.eventManager?.listenMulti(this.#media, VOLUME_EVENTS, () => this.#paint())
    this.container.addEventListener('wheel', (event) => this.#onWheel(event), { passive: false })
    this.#paint()
  }

  override onChange(): void {
    this.#setPercent(sliderToVolumePercent(this.getValue() / STEPS))
  }

  #onWheel(event: WheelEvent): void {
    if (event.ctrlKey || event.metaKey) return
    event.preventDefault()
    this.#setPercent(this.#getShownPercent() + (event.deltaY > 0 ? -1 : 1))
  }

  #setPercent(percent: number): void {
    setBoostedVolume(this.#media, percent)
    if (percent > 0) this.#media.muted = false
  }

  #getShownPercent(): number {
    return this.#media.muted ? 0 : getBoostedVolumePercent(this.#media)
  }

  #paint(): void {
    const percent = this.#getShownPercent()
    const position = volumePercentToSlider(percent)
    const text = `${Math.round(percent)}%`
    this.setValue(position * STEPS)
    this.bar.ariaValueText = text
    this.container.title = `Volume ${text}${percent > NORMAL_MAX_VOLUME_PERCENT ? ' (boosted)' : ''}`
    this.container.style.background = getBackground(position)
  }
}

function getBackground(position: number): string {
  const stretches: [color: string, end: number][] = [
    ['white', Math.min(position, SLIDER_POSITION_AT_100)],
    ['rgba(255, 255, 255, 0.54)', SLIDER_POSITION_AT_100],
    [BOOST_COLOR, Math.max(position, SLIDER_POSITION_AT_100)],
    [`color-mix(in srgb, ${BOOST_COLOR} 40%, transparent)`, 1],
  ]
  // A stop at 0 moves up to the one before it, which makes a hard edge.
  const stops = stretches.map(([color, end]) => `${color} 0 ${end * 100}%`)
  return `linear-gradient(to right, ${stops.join(', ')})`
}
