export { NascarIndexPage } from './NascarIndexPage.tsx'
export { NascarLiveTimingIndexPage } from './NascarLiveTimingIndexPage.tsx'
