/*
 * Turns content containers into a list of cards. Containers that isShowable rejects are dropped
 * first, then each one left gets a list key based on its content id and becomes a video card or a
 * bundle card.
 */
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { isShowable, isVideo } from '../../../shared/f1tv/pageContent.ts'
import { keepFocusInList } from '../../main_window/kit/lastingFocus.ts'
import { getContentId, withListKeys } from '../items.ts'
import { LineList } from '../lines.tsx'
import { ContentBundleCard } from './ContentBundleCard.tsx'
import { VideoContainerCard } from './VideoContainerCard.tsx'

interface CardListProps {
  items: readonly F1TVContentContainer[]
  myListItems: readonly F1TVContentContainer[]
  /** For the cards below a row's header. */
  isIndented?: boolean
}

/**
 * The indent is a style on the link or div directly inside each list item, so the cards need no
 * prop for it.
 */
export function CardList({ items, myListItems, isIndented }: CardListProps) {
  return (
    <LineList
      ref={keepFocusInList}
      sx={isIndented ? { '& > li > :is(a, div)': { pl: 4 } } : undefined}
    >
      {withListKeys(items.filter(isShowable), getContentId).map(({ key, item }) =>
        isVideo(item) ? (
          <VideoContainerCard key={key} videoContainer={item} myListItems={myListItems} />
        ) : (
          <ContentBundleCard key={key} contentBundle={item} />
        ),
      )}
    </LineList>
  )
}
