// Queries run on the event loop that serves every window, so one request mustn't be able to fill it.

import { type DefinitionNode, Kind, parse, type SelectionSetNode } from 'graphql'
import { isRecord } from '../../../shared/records.ts'

const MAX_ALIASES = 200
const MAX_OPERATIONS = 200
const REMEMBERED_QUERIES = 32

interface QuerySize {
  readonly operations: number
  readonly aliases: number
}

/** Callers poll with the same few queries, which needn't be parsed each time. */
const knownSizes = new Map<string, QuerySize>()

/** Returns why a request, which may be a batch, is too large; `undefined` if it isn't. */
export function findExcess(request: unknown): string | undefined {
  let operations = 0
  let aliases = 0
  for (const entry of [request].flat()) {
    const size = getSize(isRecord(entry) && typeof entry.query === 'string' ? entry.query : '')
    operations += size.operations
    aliases += size.aliases

    if (operations > MAX_OPERATIONS)
      return `A request may hold at most ${MAX_OPERATIONS} operations`
    if (aliases > MAX_ALIASES) return `A request may hold at most ${MAX_ALIASES} aliases`
  }
  return undefined
}

function getSize(query: string): QuerySize {
  const size = knownSizes.get(query) ?? measure(query)
  if (knownSizes.size >= REMEMBERED_QUERIES) knownSizes.clear()
  knownSizes.set(query, size)
  return size
}

function measure(query: string): QuerySize {
  const definitions = readDefinitions(query)
  const roots = definitions.filter((definition) => definition.kind === Kind.OPERATION_DEFINITION)
  const countAliases = createAliasCounter(definitions)
  return {
    operations: Math.max(roots.length, 1),
    aliases: roots.reduce((sum, root) => sum + countAliases(root.selectionSet), 0),
  }
}

function readDefinitions(query: string): readonly DefinitionNode[] {
  try {
    return parse(query, { noLocation: true }).definitions
  } catch {
    // The server reports the syntax error, with its place.
    return []
  }
}

/** A fragment's aliases count once for every place that spreads it, because each is executed. */
function createAliasCounter(definitions: readonly DefinitionNode[]) {
  const fragments = new Map(
    definitions
      .filter((definition) => definition.kind === Kind.FRAGMENT_DEFINITION)
      .map(({ name, selectionSet }) => [name.value, selectionSet]),
  )
  const counts = new Map<SelectionSetNode, number>()

  return function count(set: SelectionSetNode | undefined): number {
    if (!set) return 0
    const known = counts.get(set)
    if (known !== undefined) return known
    // This ends a circle of fragments, which validation refuses later.
    counts.set(set, 0)
    let total = 0
    for (const selection of set.selections) {
      if (selection.kind === Kind.FIELD && selection.alias) total++
      const isSpread = selection.kind === Kind.FRAGMENT_SPREAD
      total += count(isSpread ? fragments.get(selection.name.value) : selection.selectionSet)
    }
    counts.set(set, total)
    return total
  }
}
