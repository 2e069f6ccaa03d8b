/*
 * Checks what a retired version does at start-up. A configuration layer is applied after a restart
 * of the fake main process, the end-of-life check runs twice, and the fakes then show which
 * message boxes, outside pages, windows and quits came of it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ConfigLayer } from '../../shared/config/config.ts'
import {
  app,
  BrowserWindow,
  dialog,
  restartMainProcess,
  shell,
} from '../../test/support/fakeElectron.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const eolWindowURL = 'https://ravelton.example/retired'
const eolRedirect = 'https://ravelton.example/download'
const eolQuitMessage = { title: 'Retired', contents: 'Please update' }

beforeEach(() => void vi.clearAllMocks())

/** Checks twice, as a start does. */
async function startWith(override_config: ConfigLayer): Promise<void> {
  // The tested modules are imported after this and not at the top, because endOfLife.ts remembers
  // an open notice and a begun quit in module variables, which one case would otherwise hand on to
  // the next.
  await restartMainProcess()
  await (await import('../config/store.ts')).setOTAConfig({ override_config })
  const { checkEOL } = await import('./endOfLife.ts')
  // The second call starts while the first may still be waiting, so the counts below also prove
  // that nothing happens twice.
  await Promise.all([checkEOL(), checkEOL()])
}

// The rows set several actions at once to show their precedence: message, then redirect. Each
// expected object names only what differs from the defaults in the assertion, which are one quit
// and nothing shown.
test.each<[name: string, layer: ConfigLayer, expected: object]>([
  ['a current version goes on', { eolQuitMessage }, { quits: 0 }],
  [
    'a message comes first',
    { eol: true, eolQuitMessage, eolRedirect, eolWindowURL },
    { boxes: [['Retired', 'Please update']] },
  ],
  ['then a redirect', { eol: true, eolRedirect, eolWindowURL }, { opened: [[eolRedirect]] }],
  ['without either it quits silently', { eol: true }, {}],
])('end of life: %s', async (_name, layer, expected) => {
  await startWith(layer)
  expect({
    boxes: dialog.showErrorBox.mock.calls,
    opened: shell.openExternal.mock.calls,
    windows: BrowserWindow.getAllWindows(),
    quits: app.quit.mock.calls.length,
  }).toEqual({ boxes: [], opened: [], windows: [], quits: 1, ...expected })
})

test('the notice window opens once, without rights, and closing it quits', async () => {
  // The layer asks for rights that the window must not get. `preload` has to vanish altogether,
  // which shows that the preferences are replaced and not merged, while `width` is kept.
  const webPreferences = { nodeIntegration: true, preload: '/evil.js', webSecurity: false }
  await startWith({ eol: true, eolWindowURL, eolWindowOptions: { width: 300, webPreferences } })

  const [notice, ...others] = BrowserWindow.getAllWindows()
  expect([notice?.webContents.getURL(), others]).toEqual([eolWindowURL, []])
  expect(notice?.options).toEqual({
    width: 300,
    webPreferences: {
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      webSecurity: true,
    },
  })
  expect(app.quit).not.toHaveBeenCalled()
  notice?.close()
  expect(app.quit).toHaveBeenCalledOnce()
})
