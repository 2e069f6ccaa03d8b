import { formatClockTime, zeroPad } from '../text.ts'
import { TIME_UNITS_PER_SECOND } from './state.ts'

/** "1:41.2345", or "05.0000" under a minute. */
export function formatIndycarTime(time: number): string {
  const seconds = Math.floor(time / TIME_UNITS_PER_SECOND)
  const minutes = Math.floor(seconds / 60)
  return `${minutes > 0 ? `${minutes}:` : ''}${zeroPad(seconds % 60)}.${zeroPad(time % TIME_UNITS_PER_SECOND, 4)}`
}

/** The feed's text of a gap, with four decimals where it is a time. */
export function formatIndycarGap(text: string | undefined): string {
  if (!text || text === '0.0000') return '—'
  if (text.includes('lap') || !text.includes('.')) return text
  const [whole, fraction = ''] = text.replace(',', '').split('.')
  return `${whole}.${fraction.padEnd(4, '0')}`
}

/** "1:02:05" or "02:05" for a text of whole seconds; a dash when it holds no such number. */
export function formatTimeToGo(text: string): string {
  const seconds = Number.parseInt(text, 10)
  return seconds >= 0 ? formatClockTime(seconds) : '—'
}

/** "P1", "Q2" or "R" for a header's preamble; `undefined` for any other kind of session. */
export function getSessionKind(preamble: string): string | undefined {
  const [kind = ''] = preamble.split('.')
  if (kind.startsWith('PF')) return 'P'
  if (/^[PQ]/.test(kind)) return kind
  return kind.startsWith('R') ? 'R' : undefined
}
