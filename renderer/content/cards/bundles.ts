import type { ContentId, F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { getContentContainerTitle } from '../../../shared/f1tv/titles.ts'

const SEASON_IN_TITLE = /(\d{4}) season/i
const SEASONS_IN_TITLE = /(\d{4})\s*[-–—]\s*\d{4}/

/** The id of the page that a link card opens. Returns `undefined` for a launcher whose path has no page id. */
export function getBundlePageId({
  metadata,
  actions,
}: F1TVContentContainer): ContentId | undefined {
  if (metadata?.contentType === 'BUNDLE') return metadata.emfAttributes?.PageID
  if (metadata?.contentType === 'LAUNCHER') return readNumber(actions?.[0]?.href?.split('/')[2])
  return undefined
}

export function getBundleSeason(bundle: F1TVContentContainer): number | undefined {
  const title = getContentContainerTitle(bundle)
  const inTitle = SEASON_IN_TITLE.exec(title) ?? SEASONS_IN_TITLE.exec(title)
  return readNumber(bundle.metadata?.season ?? inTitle?.[1])
}

function readNumber(value: number | string | undefined): number | undefined {
  const number = Number.parseInt(String(value), 10)
  return Number.isNaN(number) ? undefined : number
}
