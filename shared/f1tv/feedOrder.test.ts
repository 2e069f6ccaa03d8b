/*
 * Sorts a mixed list with `compareFeeds`; 'Data' lands among the others because titles are matched
 * by exact case.
 */
import { expect, test } from 'vitest'
import { compareFeeds } from './feedOrder.ts'

test('the main feeds come first, by priority, then the others by title', () => {
  const feeds = ['VER', 'DATA', 'Data', 'INTERNATIONAL', 'ALB', 'F1 LIVE'].map((title) => ({
    title,
  }))
  expect(feeds.sort(compareFeeds).map(({ title }) => title)).toEqual([
    'INTERNATIONAL',
    'F1 LIVE',
    'DATA',
    'ALB',
    'Data',
    'VER',
  ])
})
