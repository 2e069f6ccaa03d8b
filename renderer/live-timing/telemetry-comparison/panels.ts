export type TelemetryPanel =
  | {
      readonly kind: 'signal'
      readonly key: PanelSignal
      readonly signal: PanelSignal
      readonly label: string
      /** Whether the trace is drawn as steps. */
      readonly step?: boolean
    }
  | { readonly kind: 'brake'; readonly key: 'brake'; readonly label: string }
  | { readonly kind: 'delta'; readonly key: 'delta'; readonly label: string }

export type PanelSignal = 'speed' | 'throttle' | 'rpm' | 'gear'
export type TelemetryPanelKey = TelemetryPanel['key']

/** Why a panel can't be drawn for the two laps at hand. */
export type UnavailablePanels = ReadonlyMap<TelemetryPanelKey, string>

export const telemetryComparisonPanels: readonly TelemetryPanel[] = [
  { kind: 'signal', key: 'speed', signal: 'speed', label: 'Speed' },
  { kind: 'signal', key: 'throttle', signal: 'throttle', label: 'Throttle' },
  { kind: 'brake', key: 'brake', label: 'Brake' },
  { kind: 'signal', key: 'rpm', signal: 'rpm', label: 'RPM' },
  { kind: 'signal', key: 'gear', signal: 'gear', label: 'Gear', step: true },
  { kind: 'delta', key: 'delta', label: 'Time delta' },
]

const DEFAULT_PANEL = 'speed'
const PANEL_KEYS = telemetryComparisonPanels.map(({ key }) => key)

/** Every panel once: those that the stored order names, then the rest. Any value may be stored. */
export function normalisePanelOrder(order: unknown): TelemetryPanelKey[] {
  return [...new Set([...readKeys(order), ...PANEL_KEYS])]
}

export function orderedPanels(order: unknown): TelemetryPanel[] {
  return normalisePanelOrder(order).flatMap((key) =>
    telemetryComparisonPanels.filter((panel) => panel.key === key),
  )
}

export function isDefaultPanelOrder(order: unknown): boolean {
  return normalisePanelOrder(order).every((key, index) => key === PANEL_KEYS[index])
}

/** Never empty: with everything hidden, the speed shows. */
export function visiblePanels(hidden: unknown): Set<TelemetryPanelKey> {
  const visible = otherPanels(readKeys(hidden))
  return new Set(visible.length > 0 ? visible : [DEFAULT_PANEL])
}

export function availablePanels(
  visible: ReadonlySet<TelemetryPanelKey>,
  unavailableKeys: Iterable<TelemetryPanelKey>,
): Set<TelemetryPanelKey> {
  const drawable = otherPanels(unavailableKeys)
  const shown = drawable.filter((key) => visible.has(key))
  return new Set(shown.length > 0 ? shown : drawable.filter((key) => key === DEFAULT_PANEL))
}

export function isLastVisiblePanel(shown: ReadonlySet<TelemetryPanelKey>, key: TelemetryPanelKey) {
  return shown.size === 1 && shown.has(key)
}

/** Returns the new hidden list. */
export function togglePanelVisibility(hidden: unknown, key: TelemetryPanelKey, isVisible: boolean) {
  const visible = visiblePanels(hidden)
  if (isVisible) visible.add(key)
  else visible.delete(key)
  return otherPanels(visible.size > 0 ? visible : [DEFAULT_PANEL])
}

/** The panels that `keys` doesn't name, in their default order. */
export function otherPanels(keys: Iterable<TelemetryPanelKey>): TelemetryPanelKey[] {
  const named = new Set(keys)
  return PANEL_KEYS.filter((key) => !named.has(key))
}

function readKeys(stored: unknown): TelemetryPanelKey[] {
  return Array.isArray(stored) ? stored.filter((key) => PANEL_KEYS.includes(key)) : []
}
