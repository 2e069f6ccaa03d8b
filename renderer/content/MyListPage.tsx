/*
 * Shows the user's saved list as one panel of cards, with a hint in its place when the list is
 * empty. One read supplies the cards, the page's loading and error state, and the raw data view,
 * and pressing r repeats that read.
 */
import PlaylistAdd from '@mui/icons-material/PlaylistAdd'
import { useHotkeys } from 'react-hotkeys-hook'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useKeyToggle } from '../main_window/kit/useKeyToggle.ts'
import { CardList } from './cards/CardList.tsx'
import { useMyList } from './catalogue.ts'
import { CataloguePage, Panel, PanelColumn } from './pageParts.tsx'

export function MyListPage() {
  const { data, error, mutate } = useMyList()
  const showsRawData = useKeyToggle('d')
  useHotkeys('r', () => void mutate(), [mutate])
  useDocumentTitle('My List — Ravelton')
  // Undefined means the list hasn't arrived and an empty array means nothing is saved. The two
  // must stay apart, or the hint would show during loading.
  const items = data?.resultObj?.containers

  // The same items go in twice: as the cards to draw and as the list that marks what is saved.
  return (
    <CataloguePage title="My List" read={{ data, error }}>
      {items?.length === 0 && (
        <EmptyState
          icon={<PlaylistAdd color="error" sx={{ fontSize: 64 }} />}
          title="No content in your list"
          description="You haven't yet added anything to your list. You can add content to your list to find it easily."
        />
      )}
      <PanelColumn>
        {items && items.length > 0 && (
          <Panel>
            <CardList items={items} myListItems={items} />
          </Panel>
        )}
        {showsRawData && data && <DebugTree data={data} />}
      </PanelColumn>
    </CataloguePage>
  )
}
