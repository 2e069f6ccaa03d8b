import { ipcRenderer } from 'electron'
import { AuthWindowChannel } from '../../shared/ipc/authWindow.ts'

// On macOS a modal window is a sheet without a title bar, so there would be no way to leave it.
if (navigator.platform.startsWith('Mac')) {
  window.addEventListener('DOMContentLoaded', keepCloseButton)
}

function keepCloseButton(): void {
  const button = createCloseButton()
  // Sign-in pages redraw their whole body.
  const addWhenMissing = () => button.isConnected || document.body.append(button)
  new MutationObserver(addWhenMissing).observe(document.body, { childList: true })
  addWhenMissing()
}

function createCloseButton(): HTMLButtonElement {
  const button = document.createElement('button')
  button.id = '__rv_auth_close__'
  button.type = 'button'
  button.textContent = '×'
  button.setAttribute('aria-label', 'Close')
  button.style.cssText = `
    position: fixed; top: 12px; right: 12px; z-index: 2147483647;
    width: 34px; height: 34px; padding: 0; border: 0; border-radius: 50%;
    background: rgb(0 0 0 / 60%); color: white; font: 20px/34px system-ui; cursor: pointer;`
  button.addEventListener('click', () => ipcRenderer.send(AuthWindowChannel.CLOSE))
  return button
}
