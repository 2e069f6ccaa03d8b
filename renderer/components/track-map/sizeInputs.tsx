/*
 * Two number fields for the sizes of cars and track on the map, which share one rule and differ
 * only in the setting they edit.
 */
import {
  ConfigNumberField,
  type NumberFieldAppearance,
  type NumberRule,
} from '../../main_window/kit/ConfigNumberField.tsx'

/** Any whole number is accepted, also one that the spinner doesn't reach. */
export const TRACK_MAP_SIZE_RULE: NumberRule = {
  // `parseInt` reads the leading digits and drops the rest: "12.7" gives 12. Text that doesn't
  // start with a number gives undefined.
  parse(text) {
    const size = Number.parseInt(text, 10)
    return Number.isFinite(size) ? size : undefined
  },
  decimals: 0,
  spinner: { min: 0, max: 120, step: 1 },
  leavesOnEnter: true,
}

export function TelemetryTrackMapCarSizeInput(props: NumberFieldAppearance) {
  return (
    <ConfigNumberField configKey="telemetryTrackMapCarSize" rule={TRACK_MAP_SIZE_RULE} {...props} />
  )
}

export function TelemetryTrackMapTrackSizeInput(props: NumberFieldAppearance) {
  return (
    <ConfigNumberField
      configKey="telemetryTrackMapTrackSize"
      rule={TRACK_MAP_SIZE_RULE}
      {...props}
    />
  )
}
