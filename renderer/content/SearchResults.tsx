/*
 * Draws the sections of a finished search, with the raw answer below them when toggled.
 */
import type { F1TVContentContainer, F1TVPageContent } from '../../shared/f1tv/contentModel.ts'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { useKeyToggle } from '../main_window/kit/useKeyToggle.ts'
import { ContentSections } from './cards/ContentSections.tsx'
import { PanelColumn } from './pageParts.tsx'

interface SearchResultsProps {
  query: string
  data: F1TVPageContent
  myListItems: readonly F1TVContentContainer[]
}

export function SearchResults({ query, data, myListItems }: SearchResultsProps) {
  const showsRawData = useKeyToggle('d')

  // Keyed by the query, so a new search starts with fresh section state even if React would
  // otherwise reuse the column.
  return (
    <PanelColumn key={query}>
      <ContentSections data={data} myListItems={myListItems} />
      {showsRawData && <DebugTree data={data} />}
    </PanelColumn>
  )
}
