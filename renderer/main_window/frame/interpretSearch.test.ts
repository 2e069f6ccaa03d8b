/*
 * Pins down what each kind of text in the search box is taken to mean, one row per case. The rows
 * run through the real shared service addresses, so a changed host there can fail them. Many come
 * in pairs that differ in one detail, which marks the exact border between a link that is followed
 * and one that is refused.
 */
import { expect, test } from 'vitest'
import { interpretSearch, type SearchIntent } from './interpretSearch.ts'

/**
 * These build the two intents that recur most with a differing value, so that a row shows just the
 * text and where it leads.
 */
const opens = (route: string): SearchIntent => ({ type: 'window', route })
const follows = (address: string): SearchIntent => ({ type: 'shortLink', address })
const UNKNOWN = { type: 'refusal', message: "Ravelton doesn't recognize this URL yet" } as const

// The slash after the number matters: page/395/ is a page, while page/395 is refused. In the last
// rows, a subdomain of the short-link host is accepted, but not a host that merely ends in the
// same letters, names it before an @ or adds a port.
test.each<[text: string, intent: SearchIntent]>([
  ['', { type: 'home' }],
  ['ab', { type: 'refusal', message: 'Search query must be at least 3 characters long' }],
  ['monaco 1996', { type: 'search' }],
  ['https://F1TV.formula1.com/detail/1000/race?a=b', { type: 'video', contentId: '1000' }],
  ['see f1tv.formula1.com/page/395/', { type: 'page', pageId: '395' }],
  ['https://f1tv.formula1.com/page/395', UNKNOWN],
  ['https://www.youtube.com/watch?v=a1_B-c&t=10', opens('/youtube/a1_B-c')],
  ['youtu.be/a1_B-c?si=x', opens('/youtube/a1_B-c')],
  ['https://m.youtube.com/live/a1_B-c', opens('/youtube/a1_B-c')],
  ['https://www.youtube.com/watch?app=desktop&v=a1_B-c', opens('/youtube/a1_B-c')],
  ['//youtube.com/shorts/a1_B-c?feature=share', opens('/youtube/a1_B-c')],
  ['https://www.youtube.com/playlist?list=PLa1', UNKNOWN],
  ['https://www.youtube.com/playlist?list=PLa1&v=a1_B-c', opens('/youtube/a1_B-c')],
  ['https://www.twitch.tv/paddock/videos', opens('/twitch/paddock')],
  ['https://twitch.tv/paddock?lang=en#chat', opens('/twitch/paddock')],
  ['https://twitch.tv/..', UNKNOWN],
  ['PLAY/https://é.test/a.mpd', opens('/play/aHR0cHM6Ly/DqS50ZXN0L2EubXBk')],
  [
    'see formula1.com/en/latest/video.lap-1.5.1837.html?a',
    { type: 'websiteVideo', videoId: '1837' },
  ],
  ['https://www.formula1.com/en/latest/Video.lap.1837.html', UNKNOWN],
  ['play/', { type: 'search' }],
  [' go.ravelton.example/setup ', follows('https://go.ravelton.example/setup')],
  ['https://EU.go.ravelton.example/setup', follows('https://eu.go.ravelton.example/setup')],
  ['go.ravelton.example', { type: 'search' }],
  ['https://other.test/go.ravelton.example/setup', UNKNOWN],
  ['https://go.ravelton.example@other.test/setup', UNKNOWN],
  ['https://logo.ravelton.example/setup', UNKNOWN],
  ['https://go.ravelton.example:8443/setup', UNKNOWN],
])('"%s" means %j', (text, intent) => {
  expect(interpretSearch(text)).toEqual(intent)
})
