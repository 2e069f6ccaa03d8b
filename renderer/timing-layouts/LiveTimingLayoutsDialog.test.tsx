/*
 * Tests the layouts dialog through its rendered page: editing, picking and removing columns,
 * sharing and deleting. openEditor renders the dialog with the given layouts and opens the first
 * one. The tests then act on the controls by role or label and compare main.config, which holds
 * what was stored, with the expected layouts.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { LiveTimingLayout } from '../../shared/config/liveTimingLayouts.ts'
import { UtilsChannel } from '../../shared/ipc/utils.ts'
import { renderPage } from '../../test/support/pages.tsx'
import { LiveTimingLayoutsDialog } from './LiveTimingLayoutsDialog.tsx'

/**
 * The label contains & and +, which would be lost or changed in a share link that didn't encode
 * them.
 */
const GRID: LiveTimingLayout = { id: 7, label: 'Q&A + more', type: 'dynamic-grid' }
/**
 * The id in the middle has no column, so these tests also show that an unknown id is displayed,
 * counted and kept.
 */
const TABLE = {
  id: 2,
  label: 'Race',
  type: 'timing-table',
  tableColumns: ['interval', 'from-the-future', 'driver-tag'],
} as LiveTimingLayout

/**
 * Clicks the first edit button, so the order of the layouts passed in decides which one is edited.
 */
async function openEditor(liveTimingLayouts: LiveTimingLayout[]) {
  const { main } = await renderPage(<LiveTimingLayoutsDialog open onClose={() => {}} />, {
    config: { liveTimingLayouts },
    answers: { [UtilsChannel.COPY_TO_CLIPBOARD]: () => {} },
  })
  await act(async () => screen.getAllByRole('button', { name: 'Edit layout' })[0]?.click())
  return main
}

const press = (name: string) => act(async () => screen.getByRole('button', { name }).click())

test('a change of type keeps the columns, and a label typed just before it', async () => {
  const main = await openEditor([TABLE, GRID])
  screen.getByText('(unknown column)')
  expect(document.activeElement).toBe(screen.getByLabelText('Label'))
  fireEvent.change(screen.getByLabelText('Label'), { target: { value: 'Sprint' } })
  fireEvent.blur(screen.getByLabelText('Label'))
  // The type changes right after the blur has sent the label, so a store that worked from an
  // outdated layout would lose one of the two. The count is 0 because the new type reads another
  // field; tableColumns itself must survive.
  fireEvent.change(screen.getByLabelText('Type'), { target: { value: 'fiawec-timing-table' } })
  await screen.findByText('This layout has no columns.')

  await press('Save')
  screen.getByText('Sprint (0 columns)')
  await press('Add new layout')
  await screen.findByDisplayValue('Unnamed layout')
  // The new layout gets id 8, one above the highest id in use, which is 7.
  expect(main.config.liveTimingLayouts).toEqual([
    { ...TABLE, label: 'Sprint', type: 'fiawec-timing-table' },
    GRID,
    { id: 8, label: 'Unnamed layout', type: 'timing-table', tableColumns: ['driver-tag'] },
  ])
})

test('the picker lists the chosen columns first, and Escape applies what was ticked', async () => {
  const main = await openEditor([TABLE])
  await press('Add/change columns')
  const filter = screen.getByRole('combobox', { name: 'Filter columns' })
  // The unknown id is no option, so the two known chosen columns come first, then the first of the
  // rest in the registry's order.
  const options = screen.getAllByRole('option').slice(0, 3)
  expect(options.map((option) => option.querySelector('span')?.textContent)).toEqual([
    'Interval',
    'Driver',
    'Last lap',
  ])

  // In an empty filter this key would take the last chosen column away. That driver-tag is still
  // in the result below proves it was ignored.
  fireEvent.keyDown(filter, { key: 'Backspace' })
  fireEvent.click(screen.getByRole('option', { name: /^Interval/ }))
  // Matches across the label and the title in brackets, whatever the case and accents. The
  // getByRole below throws unless exactly one option is left.
  fireEvent.change(filter, { target: { value: 'TÉAM (team i' } })
  fireEvent.click(screen.getByRole('option'))
  expect(main.config.liveTimingLayouts).toEqual([TABLE])
  fireEvent.keyDown(filter, { key: 'Escape' })
  await waitFor(() =>
    expect(main.config.liveTimingLayouts).toEqual([
      { ...TABLE, tableColumns: ['from-the-future', 'driver-tag', 'team-icon'] },
    ]),
  )
})

test('after a column is removed, the focus is at the next one, or at the last', async () => {
  await openEditor([TABLE])
  const removers = () => screen.queryAllByRole('button', { name: 'Remove column' })
  // Removing index 1 of three moves the focus to the former third line, now at index 1. Removing
  // index 1 of the remaining two leaves just index 0.
  for (const [removed, next] of [
    [1, 1],
    [1, 0],
  ] as const) {
    // Calling click() from a script doesn't move the focus as a real click can, so the button is
    // focused first.
    removers()[removed]?.focus()
    await act(async () => removers()[removed]?.click())
    expect(removers().indexOf(document.activeElement as HTMLElement)).toBe(next)
  }
})

test('the share link carries the whole layout', async () => {
  const main = await openEditor([GRID])
  await press('Copy share link')
  const link = new URL(
    String(main.requests(UtilsChannel.COPY_TO_CLIPBOARD)[0]),
    'https://base.test',
  )
  expect(link.pathname).toMatch(/\/go\/app\/config\/add-live-timing-layout$/)
  expect(JSON.parse(link.searchParams.get('layout') ?? '')).toEqual(GRID)
})

test('a layout is deleted only after a yes, and the last one never', async () => {
  // The first question is answered with no and later ones with yes, so the first press must leave
  // both layouts in place.
  window.confirm = vi.fn().mockReturnValueOnce(false).mockReturnValue(true)
  const main = await openEditor([GRID, TABLE])
  await press('Delete layout...')
  expect(main.config.liveTimingLayouts).toEqual([GRID, TABLE])
  await press('Delete layout...')
  await screen.findByText('Race (3 columns)')
  expect(main.config.liveTimingLayouts).toEqual([TABLE])

  await press('Edit layout')
  expect(screen.getByText('Delete layout...')).toHaveProperty('disabled', true)
})
