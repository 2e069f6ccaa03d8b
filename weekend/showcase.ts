/**
 * The remote defaults under `npm start`: they switch on what a newcomer should get to see.
 * A weekend that a test or a benchmark starts has empty remote layers.
 */
export const SHOWCASE_DEFAULTS = {
  experimentalDriverOfTheDayEnabled: true,
  experimentalTyreStintsEnabled: true,
  experimentalLapTimeChartEnabled: true,
  experimentalF1RaceTraceEnabled: true,
  experimentalLiveTimingRelay: true,
  experimentalCircleOfDoomEnabled: true,
  experimentalF1TelemetryComparisonEnabled: true,
  experimentalLiveTimingEngine: true,
  experimentalNascarEnabled: true,
}
