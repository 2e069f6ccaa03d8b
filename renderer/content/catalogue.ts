import useSWR, { useSWRConfig } from 'swr'
import type { ContentId, F1TVContentContainer } from '../../shared/f1tv/contentModel.ts'
import { isUsableId } from '../../shared/pathSegment.ts'
import {
  getPageContent,
  getUserSelections,
  mutateUserSelections,
} from '../components/f1tv/contentClient.ts'
import { getMyListKey } from '../components/f1tv/myListKey.ts'
import { trackFeature } from '../main_window/kit/analytics.ts'
import { pollEvery } from '../main_window/kit/polling.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'

const NO_ITEMS: readonly F1TVContentContainer[] = []

const KEEP_FRESH = { ...pollEvery(60_000), onError: logFailedRead }

/** A page of the catalogue. No request is sent without a usable id. */
export function usePageContent(pageId: ContentId | undefined) {
  const format = useConfig().config.f1tvFormat
  const key = isUsableId(pageId) ? { type: 'page', pageId: String(pageId), format } : null
  return useSWR(key, getPageContent, KEEP_FRESH)
}

export function useMyList(isWanted = true) {
  const key = useMyListKey()
  return useSWR(isWanted ? key : null, getUserSelections, KEEP_FRESH)
}

/** Empty until the list has arrived, so that no page has to wait for it. */
export function useMyListItems(isWanted?: boolean): readonly F1TVContentContainer[] {
  return useMyList(isWanted).data?.resultObj?.containers ?? NO_ITEMS
}

/** A failed change is only logged, and the card goes on showing what the list really holds. */
export function useChangeMyList() {
  const { mutate } = useSWRConfig()
  const key = useMyListKey()

  return async (contentId: ContentId, method: 'PUT' | 'DELETE'): Promise<void> => {
    try {
      await mutateUserSelections(contentId, method, key.format)
      await mutate(key)
      trackFeature('content_item.my_list_mutation', { value: method, content_id: contentId })
    } catch (error) {
      console.error("[content] couldn't change My List:", error)
    }
  }
}

export function logFailedRead(error: unknown): void {
  console.error("[content] couldn't read the catalogue:", error)
}

function useMyListKey() {
  return getMyListKey(useConfig().config.f1tvFormat)
}
