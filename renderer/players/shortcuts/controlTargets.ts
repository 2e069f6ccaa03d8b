export const RADIO_GATE_SLIDER_CLASS = 'rv-radio-gate-slider'

const VOLUME_BAR = '.shaka-volume-bar-container'
const PRESSABLE = 'button, a, input:not([type="range"]), [role="combobox"], [role="option"]'
/** The overlay sets this class at Tab and removes it as soon as the mouse moves. */
const TABBED_CONTROLS = '.shaka-keyboard-navigation'

/** A focused slider takes the arrow and volume keys for itself. */
export function isInsideSlider(target: EventTarget | null): boolean {
  return isInside(target, `${VOLUME_BAR}, .${RADIO_GATE_SLIDER_CLASS}`)
}

export function isInsideVolumeControl(target: EventTarget | null): boolean {
  return isInside(target, `${VOLUME_BAR}, .shaka-mute-button`)
}

/**
 * True while Space or Enter presses the control that has the focus: in a dialog, or after Tab has moved the
 * focus. A control that was clicked keeps the focus too, but then these keys are meant for the video.
 */
export function pressesControl({ target, key, shiftKey }: KeyboardEvent): boolean {
  if (shiftKey || (key !== ' ' && key !== 'Enter') || !isInside(target, PRESSABLE)) return false
  return isInside(target, '[role="dialog"]') || document.querySelector(TABBED_CONTROLS) !== null
}

function isInside(target: EventTarget | null, selector: string): boolean {
  return target instanceof Element && target.closest(selector) !== null
}
