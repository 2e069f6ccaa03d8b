/** "1:23.456" */
export function lapTimeText(ms: number): string {
  // Padding to six characters keeps the seconds two digits wide: 63456 ms leaves "3.456", which
  // becomes "03.456" and gives "1:03.456".
  return `${Math.floor(ms / 60_000)}:${secondsText(ms % 60_000).padStart(6, '0')}`
}

/** "23.456" */
export function secondsText(ms: number): string {
  return (ms / 1000).toFixed(3)
}

/** "01:02:03.456" */
export function clockText(ms: number): string {
  return new Date(ms).toISOString().slice(11, 23)
}

/** "01:02:03" */
export function wholeClockText(ms: number): string {
  return clockText(ms).slice(0, 8)
}
