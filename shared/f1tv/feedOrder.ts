/** The main feeds' titles, least important first: a title's index is its priority, -1 when unlisted. */
export const feedOrder: readonly string[] = [
  'DATA',
  'TRACKER',
  'PIT LANE',
  'F1 LIVE',
  'INTERNATIONAL',
]

/** Sorts the main feeds first, by priority, and the others by title. */
export function compareFeeds(a: { readonly title: string }, b: { readonly title: string }): number {
  return feedOrder.indexOf(b.title) - feedOrder.indexOf(a.title) || a.title.localeCompare(b.title)
}
