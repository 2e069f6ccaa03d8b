/** The timing feed's four speed-measuring points, by their ids. */
export const speedTrapLabels = {
  I1: 'Sector 1',
  I2: 'Sector 2',
  FL: 'Finish line',
  ST: 'Speed trap',
} as const
