/*
 * Keeps a list of radio transcriptions up to date while records arrive repeated, corrected,
 * deleted or out of order. Events enter through `apply`, which hands them to `add`, `update` or
 * `remove`; the first two meet in `#put`, which looks for the row of the same message and then
 * inserts, replaces or ignores. Deletions leave tombstones that `add` respects and `update`
 * clears. The row list is replaced, not modified, so a caller that holds an earlier one keeps it
 * intact.
 */
import { notNull } from '../notNull.ts'
import type { DriverRadioTranscription, RadioEvent } from './engineProtocol.ts'

export interface TranscriptionRow extends DriverRadioTranscription {
  /** Unique in its buffer, and kept through corrections. */
  readonly rowKey: string
}

interface BufferOptions {
  readonly order: 'arrival' | 'player-ts'
  /** Beyond this many rows, those at the front are dropped. */
  readonly max?: number
}

type Outcome = 'inserted' | 'updated' | 'ignored'
type TranscriptionEvent = Exclude<RadioEvent, { type: 'radio-status' }>

const COMPARED_FIELDS = [
  'id',
  'external_id',
  'driver_number',
  'transcription',
  'player_ts',
  'duration_ms',
] as const

/** Identifies a message that has no ids. */
export function driverRadioTranscriptionKey(record: DriverRadioTranscription): string {
  return `${record.player_ts}|${record.driver_number}|${record.duration_ms}`
}

/** A session's transcriptions, with the service's repeats, corrections and deletions worked in. */
export class DriverRadioTranscriptionBuffer {
  readonly #options: BufferOptions
  /** The ids and keys of deleted records, which a late repeat must not bring back. */
  readonly #tombstones = new Set<string>()
  #rows: readonly TranscriptionRow[] = []

  constructor(options: BufferOptions) {
    this.#options = options
  }

  /** A new list after every change, and the same list otherwise. */
  get rows(): readonly TranscriptionRow[] {
    return this.#rows
  }

  transcriptions(): DriverRadioTranscription[] {
    return this.#rows.map(({ rowKey: _rowKey, ...record }) => record)
  }

  isDeleted(record: DriverRadioTranscription): boolean {
    return tombstonesOf(record).some((tombstone) => this.#tombstones.has(tombstone))
  }

  add(record: DriverRadioTranscription): Outcome {
    return this.isDeleted(record) ? 'ignored' : this.#put(record)
  }

  /** Unlike `add`, this brings a deleted record back. */
  update(record: DriverRadioTranscription): Outcome {
    for (const tombstone of tombstonesOf(record)) this.#tombstones.delete(tombstone)
    return this.#put(record)
  }

  remove(record: DriverRadioTranscription): 'removed' | 'ignored' {
    const row = this.#find(record)
    // The deletion may name the message differently from its row, so the names of both are kept. A
    // row with id 7 and external id "x", deleted by id 7 alone, then also blocks a repeat that
    // carries only "x".
    const tombstones = [...tombstonesOf(record), ...(row ? tombstonesOf(row) : [])]
    for (const tombstone of tombstones) this.#tombstones.add(tombstone)
    // The tombstones are already set here, so a deletion that arrives before its message still
    // blocks it.
    if (!row) return 'ignored'
    this.#rows = this.#rows.filter((other) => other !== row)
    return 'removed'
  }

  /**
   * Tombstones survive this, so a fresh list that still holds a deleted record doesn't restore it.
   */
  replaceAll(records: readonly DriverRadioTranscription[]): void {
    this.#rows = []
    for (const record of records) this.add(record)
  }

  /** Runs the operation that an event of the engine stands for. */
  apply({ type, transcription }: TranscriptionEvent): Outcome | 'removed' {
    if (type === 'radio-transcription') return this.add(transcription)
    if (type === 'radio-transcription-update') return this.update(transcription)
    return this.remove(transcription)
  }

  /**
   * Ids take precedence over the key, which counts only if one side lacks an `id`: records of the
   * same moment with ids 7 and 8 are two messages, while one without an id joins the row that
   * shares its key.
   */
  #find(record: DriverRadioTranscription): TranscriptionRow | undefined {
    const findBy = (field: 'id' | 'external_id') =>
      notNull(record[field]) ? this.#rows.find((row) => row[field] === record[field]) : undefined
    const key = driverRadioTranscriptionKey(record)
    return (
      findBy('id') ??
      findBy('external_id') ??
      this.#rows.find(
        (row) =>
          !(notNull(row.id) && notNull(record.id)) && driverRadioTranscriptionKey(row) === key,
      )
    )
  }

  #put(record: DriverRadioTranscription): Outcome {
    const old = this.#find(record)
    if (!old) {
      const rows = this.#withRow(this.#rows, { ...record, rowKey: this.#freshRowKey(record) })
      this.#rows = rows.slice(Math.max(0, rows.length - (this.#options.max ?? rows.length)))
      return 'inserted'
    }

    // A correction may lack an id that the row has; keeping the old one lets later records find
    // the row by either.
    const row = {
      ...record,
      id: record.id ?? old.id,
      external_id: record.external_id ?? old.external_id,
      rowKey: old.rowKey,
    }
    if (COMPARED_FIELDS.every((field) => row[field] === old[field])) return 'ignored'
    const index = this.#rows.indexOf(old)
    const moves = this.#options.order === 'player-ts' && spokenTs(row) !== spokenTs(old)
    this.#rows = moves
      ? this.#withRow(this.#rows.toSpliced(index, 1), row)
      : this.#rows.with(index, row)
    return 'updated'
  }

  #withRow(rows: readonly TranscriptionRow[], row: TranscriptionRow): TranscriptionRow[] {
    const ts = spokenTs(row)
    const isByTime = this.#options.order === 'player-ts'
    // Only a strictly later row stops the search, so the row goes behind others of the same
    // moment. A time that can't be parsed is NaN, which passes no comparison, so such a row goes
    // to the end.
    const index = isByTime ? rows.findIndex((other) => spokenTs(other) > ts) : -1
    return rows.toSpliced(index < 0 ? rows.length : index, 0, row)
  }

  #freshRowKey(record: DriverRadioTranscription): string {
    const key = driverRadioTranscriptionKey(record)
    // Two messages can share a key if their ids differ; the second then gets the suffix "#2".
    for (let count = 1; ; count++) {
      const candidate = count === 1 ? key : `${key}#${count}`
      if (!this.#rows.some(({ rowKey }) => rowKey === candidate)) return candidate
    }
  }
}

export function spokenTs(record: DriverRadioTranscription): number {
  return Date.parse(record.player_ts)
}

/**
 * `JSON.stringify` keeps the id 7 apart from the text "7", and the prefixes keep ids, external ids
 * and keys from matching one another.
 */
function tombstonesOf(record: DriverRadioTranscription): string[] {
  return [
    `key ${driverRadioTranscriptionKey(record)}`,
    ...(notNull(record.id) ? [`id ${JSON.stringify(record.id)}`] : []),
    ...(notNull(record.external_id) ? [`external ${record.external_id}`] : []),
  ]
}
