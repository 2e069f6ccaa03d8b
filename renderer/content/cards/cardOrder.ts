/*
 * Orders the cards within a row and the bundles of a page. Each comparator tries its criteria in
 * turn and returns at the first that applies, with the titles as the last resort. The arrays
 * passed in stay untouched, because toSorted returns a copy.
 */
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { getContentContainerTitle } from '../../../shared/f1tv/titles.ts'
import { getContentId, isLiveItem, isSameKey, readTime, withoutRepeats } from '../items.ts'
import { getBundleSeason } from './bundles.ts'

/** Live items first; those of different meetings by session, those of one by series and title. */
export function sortRowItems(items: readonly F1TVContentContainer[]): F1TVContentContainer[] {
  return items.toSorted((a, b) => {
    if (isLiveItem(a) !== isLiveItem(b)) return isLiveItem(a) ? -1 : 1

    const [first, second] = [getEvent(a), getEvent(b)]
    if (
      first.Meeting_Number &&
      second.Meeting_Number &&
      !isSameKey(first.Meeting_Number, second.Meeting_Number)
    ) {
      // A missing index makes the difference NaN, which becomes 0, and the stable sort then keeps
      // the two as they came.
      return Number(first.session_index) - Number(second.session_index) || 0
    }
    if (first.Series !== second.Series) {
      return (first.Series ?? 'Formula 1').localeCompare(second.Series ?? 'Formula 1')
    }
    return compareTitles(a, b)
  })
}

/** Each bundle once. The home page begins with the latest meeting, any other with the earliest. */
export function sortBundles(
  bundles: readonly F1TVContentContainer[],
  isHomePage: boolean,
): F1TVContentContainer[] {
  const direction = isHomePage ? -1 : 1
  const sorted = bundles.toSorted((a, b) => {
    const [startA, startB] = [a, b].map((bundle) => readTime(getEvent(bundle).Meeting_Start_Date))
    if (startA && startB) return direction * (startA - startB)

    const [placeA, placeB] = [a, b].map((bundle) => Number(getEvent(bundle).Season_Meeting_Ordinal))
    if (placeA && placeB) return direction * (placeA - placeB)
    // Number gives NaN for a missing ordinal, so it counts as no place, just like 0. A bundle with
    // a place goes ahead of one without, whatever the direction.
    if (placeA || placeB) return placeA ? -1 : 1

    const [seasonA, seasonB] = [a, b].map(getBundleSeason)
    // The later season comes first on every page, as the direction is not applied here.
    return seasonA && seasonB ? seasonB - seasonA : compareTitles(a, b)
  })
  // Done after sorting, so that of two bundles with one id the better placed stays.
  return withoutRepeats(sorted, getContentId)
}

function getEvent({ metadata }: F1TVContentContainer) {
  return metadata?.emfAttributes ?? {}
}

function compareTitles(a: F1TVContentContainer, b: F1TVContentContainer): number {
  return getContentContainerTitle(a).localeCompare(getContentContainerTitle(b))
}
