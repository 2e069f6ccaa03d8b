/** Marks the element that a screenshot of an element photographs. */
export const CAPTURE_TARGET_CLASS = 'rv-screenshot-target'

/** On the body while such a screenshot is taken, so that bars and overlays can keep out of it. */
export const CAPTURE_ACTIVE_CLASS = 'rv-screenshot-active'
