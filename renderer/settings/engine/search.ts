/*
 * Finds settings by words and splits texts for highlighting the hits. A query is cut into
 * lower-case words, and a row matches when all of them occur somewhere in its section title,
 * subgroup title, own title, description or keywords. Matching rows stay grouped by section and
 * subgroup, and the groups are then ranked by their best row. Throughout, custom rows share the
 * fate of the setting before them.
 */
import { isValidElement, type PropsWithChildren, type ReactNode } from 'react'
import type { Config } from '../../../shared/config/config.ts'
import {
  isSetting,
  isSubgroupVisible,
  type RowNode,
  type SettingDefinition,
  type SettingsNode,
  type SettingsSchema,
  type SettingsSection,
  type SettingsSubgroup,
} from './nodes.ts'

export interface SearchResultGroup {
  readonly section: SettingsSection
  readonly subgroup?: SettingsSubgroup
  readonly settings: readonly RowNode[]
}

export interface TextSegment {
  readonly text: string
  readonly match: boolean
}

export function searchWords(query: string): string[] {
  return query.toLowerCase().split(/\s+/).filter(Boolean)
}

/** The best groups come first. Rows that only lead elsewhere come last, unless their target was found. */
export function searchSettings(
  sections: SettingsSchema,
  query: string,
  config: Config,
): SearchResultGroup[] {
  const words = searchWords(query)
  const candidates = sections.flatMap((section) => candidateGroups(section, words, config))
  // Narrows each group to the picked rows, drops the groups left empty and sorts the others by
  // score. The sort is stable, so groups with equal scores keep the order of the schema.
  const rank = (pick: (nodes: readonly RowNode[]) => RowNode[]) =>
    candidates
      .map((group) => ({ ...group, settings: pick(group.settings) }))
      .filter(({ settings }) => settings.length > 0)
      .sort((a, b) => groupSearchScore(b.settings, words) - groupSearchScore(a.settings, words))

  const main = rank((nodes) => filterRows(nodes, ({ shortcutTo }) => !shortcutTo))
  // Only settings found as themselves count here, so a shortcut stays in the results unless its
  // real target is among them.
  const foundIds = new Set(
    main.flatMap(({ settings }) => settings.filter(isSetting).map(({ id }) => id)),
  )
  const shortcuts = rank((nodes) => filterRows(nodes, ({ shortcutTo }) => Boolean(shortcutTo)))
    .map((group) => ({ ...group, settings: dropCoveredShortcuts(group.settings, foundIds) }))
    .filter(({ settings }) => settings.length > 0)
  return [...main, ...shortcuts]
}

/** The text among an element's children. What a component adds by itself, such as a tooltip, is not in it. */
export function nodePlainText(node: ReactNode): string {
  if (typeof node === 'string' || typeof node === 'number') return String(node)
  // Pieces are joined with a blank, so that words from neighbouring elements don't run together.
  // The blanks this doubles are squeezed again.
  if (Array.isArray(node)) return squeezeBlanks(node.map(nodePlainText).join(' '))
  if (isValidElement<PropsWithChildren>(node))
    return squeezeBlanks(nodePlainText(node.props.children))
  return ''
}

/** Occurrences that overlap or touch become one segment. */
export function highlightSegments(text: string, words: readonly string[]): TextSegment[] {
  // Only the text is put in lower case here, so `words` must be already, as `searchWords` returns
  // them.
  const lowerText = text.toLowerCase()
  const isMatched = new Array<boolean>(text.length).fill(false)
  // An empty word would be found at the same place again and again, and the inner loop would never
  // end.
  for (const word of words.filter(Boolean)) {
    for (
      let at = lowerText.indexOf(word);
      at >= 0;
      at = lowerText.indexOf(word, at + word.length)
    ) {
      isMatched.fill(true, at, at + word.length)
    }
  }

  const segments: TextSegment[] = []
  // Each round takes the longest run of equal marks. In "Track Map on track" with "ma" and "p",
  // the marks 6 to 8 are set, so the run from 6 ends at 9 and gives "Map".
  for (let start = 0; start < text.length; ) {
    const match = Boolean(isMatched[start])
    const change = isMatched.indexOf(!match, start)
    const end = change < 0 ? text.length : change
    segments.push({ text: text.slice(start, end), match })
    start = end
  }
  return segments
}

function candidateGroups(
  section: SettingsSection,
  words: readonly string[],
  config: Config,
): SearchResultGroup[] {
  // The rows outside any subgroup form one group, which stands where the first of them does.
  const firstOwnRow = section.settings.find((node) => node.type !== 'subgroup')
  return section.settings.flatMap((node): SearchResultGroup[] => {
    if (node === firstOwnRow) {
      // Gets all nodes of the section, subgroups included. `filterRows` leaves those out, but
      // needs to see them so that a custom row behind a subgroup isn't counted to an earlier
      // setting.
      return [{ section, settings: matchingNodes(section.settings, words, [section.title]) }]
    }
    if (node.type !== 'subgroup' || !isSubgroupVisible(node, config)) return []
    // With the titles in the searched text, a query for a subgroup's title finds all its rows, and
    // the words may be spread over titles and row.
    const settings = matchingNodes(node.settings, words, [section.title, node.title])
    return [{ section, subgroup: node, settings }]
  })
}

function matchingNodes(
  nodes: readonly SettingsNode[],
  words: readonly string[],
  prefixTitles: readonly string[],
): RowNode[] {
  return filterRows(nodes, (setting) =>
    containsAllWords([...prefixTitles, settingSearchText(setting)].join(' '), words),
  )
}

function dropCoveredShortcuts(nodes: readonly RowNode[], foundIds: ReadonlySet<string>): RowNode[] {
  return filterRows(nodes, ({ shortcutTo }) => !(shortcutTo && foundIds.has(shortcutTo)))
}

/** The settings that pass, each with the custom rows that follow it directly. */
function filterRows(
  nodes: readonly SettingsNode[],
  passes: (setting: SettingDefinition) => boolean,
): RowNode[] {
  let isTaken = false
  return nodes.filter((node): node is RowNode => {
    // A custom row leaves the flag as the node before it set it. A subgroup clears it.
    if (node.type !== 'custom') isTaken = node.type === 'setting' && passes(node)
    return isTaken
  })
}

/**
 * The best row decides: 3 if a title or keyword equals the query, 2 if the title and keywords
 * together contain all words, 1 if the match came from elsewhere, such as the description.
 */
function groupSearchScore(nodes: readonly RowNode[], words: readonly string[]): number {
  const scores = nodes.filter(isSetting).map(({ title, keywords = [] }) => {
    const names = [nodePlainText(title), ...keywords]
    if (names.some((name) => name.toLowerCase().trim() === words.join(' '))) return 3
    return containsAllWords(names.join(' '), words) ? 2 : 1
  })
  return Math.max(0, ...scores)
}

function settingSearchText({ title, description, keywords = [] }: SettingDefinition): string {
  return [nodePlainText(title), nodePlainText(description), ...keywords].join(' ')
}

function containsAllWords(text: string, words: readonly string[]): boolean {
  const lowerText = text.toLowerCase()
  // `every` is true for an empty list, so the length check is what makes a blank query find
  // nothing.
  return words.length > 0 && words.every((word) => lowerText.includes(word))
}

function squeezeBlanks(text: string): string {
  return text.replace(/\s+/g, ' ').trim()
}
