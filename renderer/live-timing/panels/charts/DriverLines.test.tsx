/*
 * Moves a pointer over three drawn lines and checks which driver, lap and value the readout names.
 */
import { fireEvent } from '@testing-library/react'
import { scaleLinear } from 'd3-scale'
import { expect, test } from 'vitest'
import { renderPage } from '../../../../test/support/pages.tsx'
import { DriverLines } from './DriverLines.tsx'

test('the pointer reads out the line that is nearest to it at its lap, whatever their order', async () => {
  // One lap is 100 pixels wide and one value 10 pixels high, so pointer positions convert in the
  // head.
  const plot = {
    width: 400,
    height: 100,
    x: scaleLinear([0, 4], [0, 400]),
    y: scaleLinear([0, 10], [0, 100]),
  }
  const line = (driverNumber: string, ...values: number[]) => ({
    driverNumber,
    points: values.map((value, lap) => ({ lap, value })),
  })
  await renderPage(
    <svg role="img" aria-label="Laps">
      <DriverLines
        plot={plot}
        lines={[line('4', 6, 6, 5, 2), line('16', 1, 1, 7, 9), line('81', 7, 7, 9, 6)]}
        state={{ DriverList: { 16: { FirstName: 'Ada', LastName: 'Quist' } } }}
        strokeWidth={2}
        describePoint={({ lap, value }) => `lap ${lap}, ${value}`}
      />
    </svg>,
  )
  const sheet = document.querySelector('rect[fill="transparent"]') as Element
  // Takes plot pixels. The sheet's own y is subtracted because it need not start at the plot's top
  // edge.
  const readOut = (x: number, y: number) => {
    const top = Number(sheet.getAttribute('y'))
    fireEvent.pointerMove(sheet, { clientX: x, clientY: y - top })
    return [...document.querySelectorAll('.readout text')].map((text) => text.textContent)
  }
  // At lap 2 the lines are at 50, 70 and 90 pixels, so 74 is nearest to the second.
  expect(readOut(210, 74)).toEqual(['Ada Quist', 'lap 2, 7'])
  // Car 81 has no entry in DriverList, so its number stands in for the name.
  expect(readOut(290, 65)).toEqual(['#81', 'lap 3, 6'])
  expect(readOut(90, 14)).toEqual(['Ada Quist', 'lap 1, 1'])
})
