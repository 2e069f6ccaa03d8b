import type { F1TVPageContent } from '../../shared/f1tv/contentModel.ts'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { useKeyToggle } from '../main_window/kit/useKeyToggle.ts'
import { ContentSections } from './cards/ContentSections.tsx'
import { useMyListItems } from './catalogue.ts'
import { PanelColumn } from './pageParts.tsx'

export function SearchResults({ query, data }: { query: string; data: F1TVPageContent }) {
  const myListItems = useMyListItems()
  const showsRawData = useKeyToggle('d')

  return (
    <PanelColumn key={query}>
      <ContentSections data={data} myListItems={myListItems} />
      {showsRawData && <DebugTree data={data} />}
    </PanelColumn>
  )
}
