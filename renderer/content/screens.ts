export { ContentListPage } from './ContentListPage.tsx'
export { MyListPage } from './MyListPage.tsx'
export { SearchResults } from './SearchResults.tsx'
export { StreamList } from './streams/StreamList.tsx'
