import { isRecord } from '../records.ts'

/*
 * How a change of the timing feed meets a value:
 * - objects merge key by key, also into lists, whose indexes are their keys;
 * - plain values and lists replace;
 * - null, an absent value, or a name in the list "_deleted" removes a key;
 * - what the value lacks is taken over as it came, unread.
 */

type Container = Record<string, unknown>

const DELETED = '_deleted'

/** Real lists have small gaps. Copying one with a gap of millions would block the process. */
const MAX_LIST_GAP = 1000

/**
 * The value after a change. Whatever didn't change keeps its identity, the value itself included.
 *
 * `drafts` are the copies that earlier merges of the same fold have made. Nobody else has seen them
 * yet, so they are changed in place; without that, folding a race takes ten times as long.
 */
export function mergeChange(base: unknown, change: unknown, drafts?: Set<unknown>): unknown {
  if (change == null || Array.isArray(change)) return change
  return typeof change === 'object' ? mergeFields(base, change as Container, drafts) : base
}

/** The change that takes `mergeChange(base, change)` back to `base`; nothing if they are the same. */
export function undoOfChange(base: unknown, change: unknown): unknown {
  if (change == null || Array.isArray(change)) return base
  return typeof change === 'object' ? undoOfFields(base, change as Container) : undefined
}

function mergeFields(base: unknown, change: Container, foldDrafts?: Set<unknown>): unknown {
  if (change === base) return base
  // A change may both delete and set a key, and each is judged by the base: that must stay intact.
  const drafts = change[DELETED] === undefined ? foldDrafts : undefined
  const fields = fieldsOf(base)
  let result: Container | undefined

  for (const key in change) {
    const value = change[key]
    if (key === DELETED) {
      for (const name of namesIn(value)) {
        if (!canHold(fields, name)) continue
        result ??= draftOf(fields, drafts)
        delete result[name]
      }
      continue
    }
    if (!canHold(fields, key)) continue

    const old = fields[key]
    const next = nextValue(old, value, drafts)
    if (Object.is(next, old)) continue
    result ??= draftOf(fields, drafts)
    if (next === undefined) delete result[key]
    else result[key] = next
  }
  return result ?? base
}

function nextValue(old: unknown, value: unknown, drafts: Set<unknown> | undefined): unknown {
  if (old === undefined) return value
  if (value === null) return undefined
  return isRecord(value) ? mergeFields(old, value, drafts) : value
}

function undoOfFields(base: unknown, change: Container): unknown {
  if (change === base) return undefined
  const fields = fieldsOf(base)
  const undo: Container = {}
  const added: string[] = []

  for (const [key, value] of Object.entries(change)) {
    const old = fields[key]
    if (key === DELETED) {
      for (const name of namesIn(value)) undo[name] = fields[name]
    } else if (old === undefined) {
      if (value !== undefined) added.push(key)
    } else if (isRecord(value)) {
      const inner = undoOfFields(old, value)
      if (inner !== undefined) undo[key] = typeof old === 'object' && old !== null ? inner : old
    } else if (value === null || !Object.is(value, old)) {
      undo[key] = old
    }
  }

  if (added.length > 0) undo[DELETED] = added
  if (Object.keys(undo).length === 0) return undefined
  // Keys can't shorten a list, so it comes back whole.
  return Array.isArray(base) ? base : undo
}

function draftOf(fields: Container, drafts: Set<unknown> | undefined): Container {
  if (drafts?.has(fields)) return fields
  const copy = Array.isArray(fields) ? fields.slice() : copyOf(fields)
  drafts?.add(copy)
  return copy as Container
}

/** For the many shapes and the large tables of a timing state, this loop is faster than spreading. */
function copyOf(fields: Container): Container {
  const copy: Container = {}
  for (const key in fields) if (key !== '__proto__') copy[key] = fields[key]
  return copy
}

function fieldsOf(value: unknown): Container {
  return typeof value === 'object' && value !== null ? (value as Container) : {}
}

function canHold(fields: Container, key: string): boolean {
  if (!Array.isArray(fields)) return key !== '__proto__'
  const index = Number(key)
  return Number.isInteger(index) && index <= fields.length + MAX_LIST_GAP
}

function namesIn(deleted: unknown): readonly string[] {
  if (!Array.isArray(deleted)) return []
  return deleted.filter((name) => typeof name === 'string' || typeof name === 'number').map(String)
}
