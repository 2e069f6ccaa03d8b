/** "1 window" or "3 windows". */
export function countOf(count: number, singular: string, plural = `${singular}s`): string {
  return `${count} ${count === 1 ? singular : plural}`
}

export function zeroPad(value: number | string, digits = 2): string {
  return String(value).padStart(digits, '0')
}
