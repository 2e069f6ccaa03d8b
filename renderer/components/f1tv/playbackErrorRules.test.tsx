/*
 * Runs sample refusals through the rule lookup and compares both wordings of the rule that is
 * found. The rich wording is rendered and read as text, so the sentence around it is covered too,
 * but not the address of its link.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { findPlaybackErrorRule } from './playbackErrorRules.tsx'

// In the first case "Midnight" must come out in lower case, and the "since" part must not show up
// at all.
test.each([
  [
    'F1_FER technical package is available in your region after Midnight since 2025-03-01',
    "Current season's replays cannot be viewed right away from your current region. You may have to wait until after midnight.",
    "current season's replays cannot be viewed right away. You may have to wait until after midnight.",
  ],
  [
    'F1_LIVE technical packages not available for this account',
    'Live streams cannot be viewed from your current region.',
    'live streams cannot be viewed.',
  ],
  [
    'VOD Technical Package not available',
    'Content from the VOD package cannot be viewed from your current region.',
    'content from the VOD package cannot be viewed.',
  ],
  [
    'ContentId - 1000009252 not available in region - 12',
    "This content isn't available in your current region.",
    "this content isn't available.",
  ],
])('"%s" is put into plain words', (message, plain, rich) => {
  const found = findPlaybackErrorRule(message)
  // Besides failing clearly, this narrows the type, so that `found` can be taken apart below.
  if (!found) throw new Error('No rule matches')
  const { rule, match } = found
  expect(rule.PlainMessage(match)).toBe(plain)
  expect(render(<rule.RichMessage match={match} />).container.textContent).toBe(
    `This error usually means that in your region, ${rich} You can read more about F1 TV's content schedule and availability here.`,
  )
})
