/*
 * Lays out a catalogue page as collapsible rows of cards, followed by a single panel for the
 * bundles. Both parts are put in order before CardList draws them. The items of the user's list
 * are only passed through, down to the video cards that mark them.
 */
import { useMemo } from 'react'
import type {
  F1TVContentContainer,
  F1TVPageContent,
  F1TVTopContainer,
} from '../../../shared/f1tv/contentModel.ts'
import { getRowItems } from '../../../shared/f1tv/pageContent.ts'
import { getTopContainerTitle, isFeaturedRow } from '../../../shared/f1tv/titles.ts'
import { Label } from '../../main_window/kit/Label.tsx'
import { CollapsiblePanel } from '../CollapsiblePanel.tsx'
import { withListKeys } from '../items.ts'
import { Panel } from '../pageParts.tsx'
import { CardList } from './CardList.tsx'
import { sortBundles, sortRowItems } from './cardOrder.ts'
import { getTopContainerIcon } from './rowIcon.tsx'

interface ContentSectionsProps {
  data: F1TVPageContent
  isHomePage?: boolean
  myListItems: readonly F1TVContentContainer[]
}

interface ContentSectionRowProps {
  row: F1TVTopContainer
  myListItems: readonly F1TVContentContainer[]
}

/** A page's rows of videos, then its links to other pages. */
export function ContentSections({ data, isHomePage = false, myListItems }: ContentSectionsProps) {
  // Sorting also drops repeated bundles. The check for an empty result below keeps a page without
  // bundles from ending in an empty panel.
  const bundles = sortBundles(data.contentBundles, isHomePage)
  return (
    <>
      {withListKeys(data.content, getTopContainerTitle).map(({ key, item }) => (
        <ContentSectionRow key={key} row={item} myListItems={myListItems} />
      ))}
      {bundles.length > 0 && (
        <Panel>
          <CardList items={bundles} myListItems={myListItems} />
        </Panel>
      )}
    </>
  )
}

function ContentSectionRow({ row, myListItems }: ContentSectionRowProps) {
  // Sorted again only when the row object itself changes, so a change of the user's list, which
  // renders every row anew, leaves the order alone.
  const items = useMemo(() => sortRowItems(getRowItems(row)), [row])
  return (
    <CollapsiblePanel
      icon={getTopContainerIcon(row)}
      title={
        <>
          {getTopContainerTitle(row)}{' '}
          <Label sx={{ ml: 0.5, verticalAlign: 2 }}>{items.length}</Label>
        </>
      }
      openByDefault={isFeaturedRow(row)}
    >
      <CardList items={items} myListItems={myListItems} isIndented />
    </CollapsiblePanel>
  )
}
