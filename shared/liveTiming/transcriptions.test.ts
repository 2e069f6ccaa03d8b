/*
 * Drives the transcription buffer through scripted adds, corrections and deletions, and checks the
 * outcome of each step, the order of the remaining rows and the uniqueness of their keys. The
 * scripts in the table run in both orders, and a last test covers the size limit. Texts are single
 * letters, so that the rows can be compared as one joined string.
 */
import { expect, test } from 'vitest'
import type { DriverRadioTranscription } from './engineProtocol.ts'
import { DriverRadioTranscriptionBuffer } from './transcriptions.ts'

type Step = ['add' | 'update' | 'remove', DriverRadioTranscription, outcome: string]

/**
 * Driver and duration are fixed, so two records of the same second share a key whatever their
 * text. `second` needs two digits to give a valid time.
 */
function said(transcription: string, second: number, ids: Partial<DriverRadioTranscription> = {}) {
  const player_ts = `2026-07-05T14:03:${second}Z`
  return { driver_number: 42, duration_ms: 2300, player_ts, transcription, ...ids }
}

// biome-ignore format: a step to a line
test.each<[name: string, steps: Step[], byArrival: string, byTime: string]>([
  ['a repeat changes nothing', [
    ['add', said('a', 30, { id: 7 }), 'inserted'],
    ['add', said('b', 20), 'inserted'],
    ['add', said('a', 30, { id: 7, external_id: null }), 'ignored'],
    ['add', said('b', 20), 'ignored'],
  ], 'ab', 'ba'],
  ['messages of one moment with different ids are two', [
    ['add', said('a', 30, { id: 7 }), 'inserted'],
    ['add', said('b', 30, { id: 8 }), 'inserted'],
  ], 'ab', 'ab'],
  ['a correction keeps the id that it lacks, and moves with its time', [
    ['add', said('a', 20, { id: 7, external_id: 'x' }), 'inserted'],
    ['add', said('b', 30), 'inserted'],
    ['update', said('c', 40, { external_id: 'x' }), 'updated'],
    ['update', said('d', 41, { id: 7 }), 'updated'],
  ], 'db', 'bd'],
  ["a deleted message stays away under any of its row's names", [
    ['add', said('a', 20, { id: 7, external_id: 'x' }), 'inserted'],
    ['remove', said('a', 55, { id: 7 }), 'removed'],
    ['add', said('a', 21, { external_id: 'x' }), 'ignored'],
    ['add', said('a', 20), 'ignored'],
  ], '', ''],
  ['a deletion may overtake its message, and only a correction undoes it', [
    ['remove', said('a', 20, { id: 7 }), 'ignored'],
    ['add', said('a', 20, { id: 7 }), 'ignored'],
    ['update', said('b', 20, { id: 7 }), 'inserted'],
  ], 'b', 'b'],
])('%s', (_name, steps, byArrival, byTime) => {
  for (const [order, expected] of [['arrival', byArrival], ['player-ts', byTime]] as const) {
    const buffer = new DriverRadioTranscriptionBuffer({ order })
    for (const [operation, record, outcome] of steps) {
      const before = buffer.rows
      expect(buffer[operation](record)).toBe(outcome)
      // Compares identity, not content: an ignored step must leave the very same list in place,
      // and any other step must replace it.
      expect(buffer.rows === before).toBe(outcome === 'ignored')
    }
    expect(buffer.rows.map((row) => row.transcription).join('')).toBe(expected)
    // A set drops duplicates, so its size equals the number of letters only if no two rows share a
    // key.
    expect(new Set(buffer.rows.map((row) => row.rowKey)).size).toBe(expected.length)
  }
})

test('a full buffer drops its oldest rows', () => {
  const buffer = new DriverRadioTranscriptionBuffer({ order: 'arrival', max: 2 })
  const records = [said('a', 40), said('b', 30), said('c', 20)]
  // The row "a" is dropped because it was added first, although it was spoken last.
  buffer.replaceAll(records)
  expect(buffer.transcriptions()).toEqual(records.slice(1))
})
