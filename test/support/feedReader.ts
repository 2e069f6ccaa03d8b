import { FEED_LEAD_MS } from '../../weekend/session/calendar.ts'

// Reads the weekend's feed without the application's code, and without the weekend's own merge.

/** Whatever the feed sends; the tests say what they expect of it. */
export type Value = ReturnType<typeof JSON.parse>

export interface Line {
  readonly sessionMs: number
  readonly data: Value
}

/** Fails unless the text has a byte order mark and every line its time and CR LF. */
export function readLines(text: string): Line[] {
  const lines = text.slice(1).split('\r\n')
  if (text[0] !== '\uFEFF' || lines.pop() !== '') throw new Error('This is no archive file.')
  return lines.map((line) => {
    const archiveMs = Date.parse(`1970-01-01T${line.slice(0, 12)}Z`)
    if (Number.isNaN(archiveMs)) throw new Error(`No time in "${line.slice(0, 40)}".`)
    return { sessionMs: archiveMs - FEED_LEAD_MS, data: JSON.parse(line.slice(12)) }
  })
}

/** `value` after a change; it may be changed in place. */
export function withChange(value: Value, change: Value): Value {
  const isRecord = typeof change === 'object' && !Array.isArray(change)
  if (!isRecord || change._kf || typeof value !== 'object') return structuredClone(change)
  const { _deleted = [], ...fields } = change
  for (const key of _deleted) delete value[key]
  for (const key of Object.keys(fields)) value[key] = withChange(value[key], fields[key])
  return value
}
