/*
 * Shows the hook's list through a tiny component and checks that an announcement from the main
 * process makes it ask again.
 */
import { screen } from '@testing-library/react'
import { test } from 'vitest'
import { type ListedSetupWindow, SetupManagerChannel } from '../../../shared/ipc/setupManager.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { useSetupWindows } from './useSetupWindows.ts'

function WindowCount() {
  return `${useSetupWindows().length} open`
}

test('the list follows each announcement, also one right after the first answer', async () => {
  let windows = [{ id: 1 }] as ListedSetupWindow[]
  // The answer is a function, so it reads `windows` anew at each request. The list must therefore
  // change before the announcement goes out.
  const { main } = await renderPage(<WindowCount />, {
    answers: { [SetupManagerChannel.GET_WINDOWS]: () => windows },
  })
  await screen.findByText('1 open')

  windows = []
  main.emit(SetupManagerChannel.WINDOWS_CHANGED)
  await screen.findByText('0 open')
})
