/**
 * Holds which drivers are picked out and how, with the requests to change or follow that choice
 * and the event that publishes it.
 */
export interface F1DriverSelection {
  /** "highlight" emphasises the selected drivers; "filter" shows only them, or all if there are none. */
  readonly selectionMode: 'highlight' | 'filter'
  /** Racing numbers. */
  readonly selectedDrivers: readonly string[]
}

/**
 * With "highlight" and no drivers nobody is emphasised, and a switch to "filter" alone would still
 * show all of them.
 */
export const defaultF1DriverSelection: F1DriverSelection = {
  selectionMode: 'highlight',
  selectedDrivers: [],
}

export enum F1DriverSelectionChannel {
  SET = 'f1-driver-selection:set',
  SUBSCRIBE = 'f1-driver-selection:subscribe',
  UNSUBSCRIBE = 'f1-driver-selection:unsubscribe',
  PUBLISH = 'f1-driver-selection:publish',
}

export interface F1DriverSelectionRequests {
  /**
   * Takes a whole selection rather than a change, so the caller must pass both members.
   */
  [F1DriverSelectionChannel.SET]: (selection: F1DriverSelection) => void
  [F1DriverSelectionChannel.SUBSCRIBE]: () => void
  [F1DriverSelectionChannel.UNSUBSCRIBE]: () => void
}

export interface F1DriverSelectionEvents {
  [F1DriverSelectionChannel.PUBLISH]: (selection: F1DriverSelection) => void
}
