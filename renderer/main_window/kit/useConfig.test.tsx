/*
 * Exercises `updateConfig` through buttons on a rendered page, with the main process's side
 * supplied by `renderPage`: one test has it refuse the save, the other reads what it ends up with.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ConfigChannel } from '../../../shared/ipc/config.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { useConfig } from './useConfig.tsx'

function SaveButton() {
  const { updateConfig } = useConfig()
  // `updateConfig` rejects again after the notice is triggered, so the rejection has to be caught
  // here.
  return <button type="button" onClick={() => updateConfig({ devMode: true }).catch(() => {})} />
}

function AddThree() {
  const { updateConfig } = useConfig()
  function add(): void {
    // None of the three is awaited, so all are requested before the first is answered.
    void updateConfig(({ fiaSeries }) => ({ fiaSeries: [...fiaSeries, 'a'] }))
    void updateConfig(({ fiaSeries }) => ({ fiaSeries: [...fiaSeries, 'b'], units: 'imperial' }))
    void updateConfig({ units: 'british' })
  }
  return <button type="button" onClick={add} />
}

test('a change that could not be saved is told', async () => {
  const refuse = () => Promise.reject(new Error('ENOSPC'))
  await renderPage(<SaveButton />, { answers: { [ConfigChannel.UPDATE]: refuse } })
  fireEvent.click(screen.getByRole('button'))
  await screen.findByText(/couldn't be saved/)
})

test('quick changes take turns, each from the result of the one before', async () => {
  const { main } = await renderPage(<AddThree />, { config: { fiaSeries: ['f1'] } })
  fireEvent.click(screen.getByRole('button'))
  // The second update reads `['f1', 'a']` and adds `b`; with the list from before the click, `a`
  // would be lost. The third goes last, so `british` replaces `imperial`.
  await waitFor(() =>
    expect(main.config).toMatchObject({ fiaSeries: ['f1', 'a', 'b'], units: 'british' }),
  )
})
