/*
 * Sorts the rows of a page answer into the lists that a page is shown from. Some lists hold whole
 * rows, others the items of all rows in one flat sequence; both get their items through
 * `getRowItems`, which drops those with null metadata. The lists overlap, as a row or an item goes
 * into each one whose test it passes, and they keep the order of the answer.
 */
import type {
  ContentId,
  F1TVContentContainer,
  F1TVPageContent,
  F1TVPageResponse,
  F1TVTopContainer,
} from './contentModel.ts'
import { ContentContainerTargetType } from './enumerations.ts'

export function mapPageContent(pageId: ContentId, answer: F1TVPageResponse): F1TVPageContent {
  const rows = answer.resultObj?.containers ?? []
  const items = rows.flatMap(getRowItems)
  return {
    pageTitle: rows.findLast((row) => row.layout === 'title')?.metadata?.label,
    content: rows.filter((row) => getRowItems(row).some(isVideo)),
    contentBundles: items.filter((item) => leadsToAnotherPage(item, pageId)),
    videoContainers: items.filter(isVideo),
    topContainers: rows,
    schedules: rows.filter(
      ({ layout }) => layout === 'schedule' || layout === 'interactive_schedule',
    ),
    gpBanners: findBanners(rows),
  }
}

export function getRowItems(row: F1TVTopContainer): readonly F1TVContentContainer[] {
  return row.retrieveItems?.resultObj?.containers?.filter(isShowable) ?? []
}

/** The service sometimes lists an item whose metadata is null. Such an item is skipped. */
export function isShowable(item: F1TVContentContainer): boolean {
  // Only null is refused. An item without the field passes, so the checks on an item's kind still
  // need `?.`.
  return item.metadata !== null
}

export function isVideo(item: F1TVContentContainer): boolean {
  return item.metadata?.contentType === 'VIDEO'
}

function leadsToAnotherPage(
  { metadata, actions }: F1TVContentContainer,
  pageId: ContentId,
): boolean {
  if (metadata?.contentType === 'BUNDLE') {
    // Compared as text, since 395 and '395' mean the same page; a bundle that leads back to it is
    // left out.
    return String(metadata.emfAttributes?.PageID) !== String(pageId)
  }
  // Only the first action decides whether a launcher is a link.
  const action = actions?.[0]
  return (
    metadata?.contentType === 'LAUNCHER' &&
    Boolean(action?.href) &&
    action?.targetType !== ContentContainerTargetType.FreeText
  )
}

/** On a page without a Grand Prix banner, the first hero that can stand in for one does. */
function findBanners(rows: readonly F1TVTopContainer[]): F1TVTopContainer[] {
  const banners = rows.filter((row) => row.layout === 'gp_banner')
  if (banners.length > 0) return banners
  const hero = rows.find(
    (row) =>
      row.layout === 'hero' &&
      (row.retrieveItems?.resultObj?.meetingName || row.metadata?.tray_background !== ''),
  )
  return hero ? [hero] : []
}
