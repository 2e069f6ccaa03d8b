/*
 * Renders the picker once for each lap mode and checks which lap and time the unfocused field
 * shows.
 */
import { screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { renderPage } from '../../../../test/support/pages.tsx'
import type { LapMode } from '../lapVocabulary.ts'
import { LapPicker } from './LapPicker.tsx'

test.each<[mode: LapMode, lap: number, text: string]>([
  ['fixed', 5, '41:25.005'],
  ['current', 8, 'Current lap(7 in progress)'],
  ['same', 6, 'Same lap(5 1:26.006)'],
])('with the mode "%s" the field names the lap that is compared', async (mode, lap, text) => {
  // Outside races, the number that is shown is one lower than the engine's.
  const options = [4, 5, 6, 7, 8].map((number) => ({
    lap: number,
    displayLap: number - 1,
    lapTime: number < 8 ? `1:2${number}.00${number}` : undefined,
  }))
  // Lap 8 is the open one, so its row reads "in progress" instead of a time.
  const open = { lap: 8, startTs: 0, endTs: 1 }
  const car = { driverNumber: '4', completed: [], open, options }
  const side = { car, mode, lap, currentLap: 8, sameLap: 6 }
  await renderPage(<LapPicker label="Lap" side={side} offerSameLap onChange={() => {}} />)
  // The chosen lap is drawn as an adornment in front of the input, so its text is in the sibling
  // before it. Display lap 4 and "1:25.005" are separate elements, which is why they run together
  // as "41:25.005".
  expect(screen.getByRole('combobox').previousElementSibling?.textContent).toBe(text)
})
