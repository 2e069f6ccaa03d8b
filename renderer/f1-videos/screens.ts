export { F1VideosIndexPage } from './F1VideosIndexPage.tsx'
export { F1VideosShowPage } from './F1VideosShowPage.tsx'
