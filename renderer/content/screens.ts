export { ContentListPage } from './ContentListPage.tsx'
export { MyListPage } from './MyListPage.tsx'
export { SearchResultsPage } from './SearchResultsPage.tsx'
export { StreamList } from './streams/StreamList.tsx'
