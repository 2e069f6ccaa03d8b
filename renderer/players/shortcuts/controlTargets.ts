export const RADIO_GATE_SLIDER_CLASS = 'rv-radio-gate-slider'

const VOLUME_BAR = '.shaka-volume-bar-container'

/** A focused slider takes the arrow and volume keys for itself. */
export function isInsideSlider(target: EventTarget | null): boolean {
  return isInside(target, `${VOLUME_BAR}, .${RADIO_GATE_SLIDER_CLASS}`)
}

export function isInsideVolumeControl(target: EventTarget | null): boolean {
  return isInside(target, `${VOLUME_BAR}, .shaka-mute-button`)
}

function isInside(target: EventTarget | null, selector: string): boolean {
  return target instanceof Element && target.closest(selector) !== null
}
