// Chromium's keys for tabs, browser windows, bookmarks, history, downloads, finding, printing,
// saving and the page's source. Those for editing, reloading, zooming and closing stay, as in Electron.
const WITH_COMMAND = 'BDEFGHJKLNOPSTU'
const WITH_COMMAND_AND_SHIFT = 'ABDGMNOPT'
const FUNCTION_KEYS = ['F1', 'F3', 'F7']
const WITH_ALT = ['Home', 'ArrowLeft', 'ArrowRight']

/** Works in every frame, since a key goes to the one that has the focus. */
export function disableBrowserKeys(): void {
  addEventListener('keydown', (event) => isBrowserKey(event) && event.preventDefault())
}

/** Whether Chromium would act on this key as a web browser, unless the page prevents it. */
function isBrowserKey(event: KeyboardEvent): boolean {
  const { key, shiftKey, altKey } = event
  const isMac = navigator.platform.startsWith('Mac')
  if (FUNCTION_KEYS.includes(key)) return true
  // On macOS, Option with an arrow moves the text cursor by a word.
  if (altKey) return !isMac && WITH_ALT.includes(key)
  if (!(isMac ? event.metaKey : event.ctrlKey)) return shiftKey && key === 'Escape'
  // Chromium goes by this number, which is a Latin letter's on every keyboard layout.
  const letter = String.fromCharCode(event.keyCode)
  if (shiftKey) return key === 'Delete' || WITH_COMMAND_AND_SHIFT.includes(letter)
  // Command+H hides an application.
  return WITH_COMMAND.includes(letter) && !(isMac && letter === 'H')
}
