/*
 * Checks, with fake timers and a mocked layout, that hovering leaves a submenu open only where it
 * doesn't cover the pointer, while a click opens it in both places.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { MenuRow } from '../menu/rows.ts'
import { closeMenu, showMenu } from './contextMenu.ts'
import { pointer } from './input.ts'

const toRow = (label: string, submenu?: MenuRow[]) =>
  ({ label, type: submenu ? 'submenu' : 'normal', enabled: true, submenu }) as MenuRow

// Every element is measured as 200 pixels wide from `left`, and the pointer is at x 160. From 400
// the submenu misses it and stays; from 150 it spans 150 to 350, so it is closed again.
test.each([
  ['beside its row opens while the pointer rests there', 400, 2],
  ['over the pointer waits for the click, which would choose from it', 150, 1],
])('a submenu %s', (_name, left, expectedMenus) => {
  vi.useFakeTimers()
  onTestFinished(() => {
    closeMenu()
    vi.useRealTimers()
    vi.restoreAllMocks()
  })
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(
    new DOMRect(left, 20, 200, 100),
  )
  Object.assign(pointer, { x: 160, y: 70 })
  void showMenu([toRow('Set Size', [toRow('480p')])], pointer)
  const root = document.querySelector('shell-menu')?.shadowRoot
  const countMenus = () => root?.querySelectorAll('[role=menu]').length
  const row = root?.querySelector<HTMLElement>('[role=menuitem]')

  row?.dispatchEvent(new PointerEvent('pointerenter'))
  vi.advanceTimersByTime(1000)
  expect(countMenus()).toBe(expectedMenus)
  row?.click()
  expect(countMenus()).toBe(2)
})
