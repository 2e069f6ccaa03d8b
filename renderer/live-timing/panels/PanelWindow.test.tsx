/*
 * Checks that rendering a PanelSurface is enough to move the focus to its main element, without a
 * click.
 */
import { screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { renderPage } from '../../../test/support/pages.tsx'
import { PanelSurface } from './PanelWindow.tsx'

test('a new panel window takes the scrolling keys at once', async () => {
  await renderPage(<PanelSurface title="Track Limits">Lap 3</PanelSurface>)
  expect(document.activeElement).toBe(screen.getByRole('main'))
})
