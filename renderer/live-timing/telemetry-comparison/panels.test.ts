/*
 * Checks how the panel functions repair stored orders and hidden lists, with speed as the fallback
 * when no other panel is left.
 */
import { expect, test } from 'vitest'
import {
  availablePanels,
  isDefaultPanelOrder,
  normalisePanelOrder,
  otherPanels,
  togglePanelVisibility,
  visiblePanels,
} from './panels.ts'

test('a stored order of any form names every panel once', () => {
  expect(normalisePanelOrder(['gear', 'gear', 'lap', 'speed']).join()).toBe(
    'gear,speed,throttle,brake,rpm,delta',
  )
  // A bare string isn't an array, so no key is read from it and the default order results.
  expect(isDefaultPanelOrder('gear')).toBe(true)
})

test('the speed stays when nothing else would be drawn', () => {
  const onlyDelta = otherPanels(['delta'])
  expect([...visiblePanels([...onlyDelta, 'delta'])]).toEqual(['speed'])
  expect([...availablePanels(visiblePanels(onlyDelta), ['delta'])]).toEqual(['speed'])
  expect(togglePanelVisibility(onlyDelta, 'delta', false)).toEqual(otherPanels(['speed']))
})
