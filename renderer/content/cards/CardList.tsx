import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { isVideo } from '../../../shared/f1tv/pageContent.ts'
import { getContentId, withListKeys } from '../items.ts'
import { LineList } from '../lines.tsx'
import { ContentBundleCard } from './ContentBundleCard.tsx'
import { VideoContainerCard } from './VideoContainerCard.tsx'

interface CardListProps {
  items: readonly F1TVContentContainer[]
  myListItems: readonly F1TVContentContainer[]
}

export function CardList({ items, myListItems }: CardListProps) {
  return (
    <LineList>
      {withListKeys(items, getContentId).map(({ key, item }) =>
        isVideo(item) ? (
          <VideoContainerCard key={key} videoContainer={item} myListItems={myListItems} />
        ) : (
          <ContentBundleCard key={key} contentBundle={item} />
        ),
      )}
    </LineList>
  )
}
