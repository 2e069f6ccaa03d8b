/*
 * Checks which colour a Formula 2 badge takes when saved and previewed colours compete, and that a
 * series name without a match renders nothing.
 */
import { screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ColorCustomizationType } from '../../../shared/config/colorCustomizations.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { SeriesLabel } from './SeriesLabel.tsx'

const formula2In = (colorHex: string) => [{ type: ColorCustomizationType.FORMULA_2, colorHex }]

// The saved colour is #111111 in every case. An empty or half-typed preview still hides it, so the
// badge falls back to its built-in colour and not to the saved one.
test.each([
  ['the saved colour', [], '#111111'],
  ['a preview before the saved colour', formula2In('#222222'), '#222222'],
  ['its own colour for an empty preview', formula2In(''), '#009ddf'],
  ['its own colour for a half-typed preview', formula2In('#'), '#009ddf'],
])('a badge takes %s', async (_name, preview, background) => {
  await renderPage(<SeriesLabel series="FORMULA 2" colorCustomizations={preview} />, {
    config: { colorCustomizations: formula2In('#111111') },
  })
  expect(screen.getByText('F2').style.background).toBe(background)
})

// The lookup is exact, so this spelling finds no badge.
test('an unknown series has no badge', async () => {
  const { container } = await renderPage(<SeriesLabel series="Formula 1" />)
  expect(container.innerHTML).toBe('')
})
