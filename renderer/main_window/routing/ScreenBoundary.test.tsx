/*
 * Lets a screen throw on purpose inside the boundary and checks both notices and both ways out:
 * another route, and a changed setting. The route decides whether the notice comes with the
 * navigation.
 */
import { fireEvent, screen } from '@testing-library/react'
import { useLocation } from 'react-router'
import { expect, test } from 'vitest'
import { renderPage } from '../../../test/support/pages.tsx'
import { useConfig } from '../kit/useConfig.tsx'
import { ScreenBoundary } from './ScreenBoundary.tsx'

function Fragile() {
  const { pathname } = useLocation()
  const { devMode } = useConfig().config
  // Needs developer mode as well as the route, so that either change alone cures the screen.
  if (devMode && pathname.endsWith('/7')) throw new Error('No laps')
  return `Shown at ${pathname}`
}

const renderAt = (route: string) =>
  renderPage(
    <ScreenBoundary>
      <Fragile />
    </ScreenBoundary>,
    { route, config: { devMode: true } },
  )

test('a screen that fails says so, and the navigation leads to one that works', async () => {
  await renderAt('/page/7')
  await screen.findByText("This screen couldn't be shown")
  // The first link leads to a path that doesn't end in `/7`, so the screen renders once the new
  // route has reset the boundary.
  fireEvent.click(screen.getAllByRole('link')[0] as HTMLElement)
  await screen.findByText(/^Shown at/)
})

test('a player that fails gets no navigation, and is tried again when a setting changes', async () => {
  const { main } = await renderAt('/player/7')
  expect(screen.queryAllByRole('link')).toEqual([])
  screen.getByRole('button', { name: 'Open settings' })
  // The route stays the same here; only the new config object among the reset keys makes the
  // boundary try again.
  main.changeConfig({ devMode: false })
  screen.getByText('Shown at /player/7')
})
