/*
 * Adds an overlay button that switches the whole window to full screen and back. The window's own
 * state is the only truth: a timer and each click read it again, and #show redraws the button when
 * it has changed.
 */
import { shaka } from './shaka.ts'

export const FULLSCREEN_ELEMENT = 'custom_fullscreen'

/** No event tells a page that its window has changed, by a key, a menu or the window manager. */
const REFRESH_INTERVAL_MS = 1000

const ENTER_ICON = 'M7 14H5v5h5v-2H7zm-2-4h2V7h3V5H5zm12 7h-3v2h5v-5h-2zM14 5v2h3v3h2V5z'
const EXIT_ICON = 'M5 16h3v3h2v-5H5zm3-8H5v2h5V5H8zm6 11h2v-3h3v-2h-5zm2-11V5h-2v5h5V8z'

/** Makes the window full screen. The overlay's own button would hide everything but the video. */
export class CustomFullscreenButton extends shaka.ui.Element {
  readonly #button = document.createElement('button')
  readonly #icon = new shaka.ui.Icon(this.#button)
  readonly #timer = setInterval(() => this.#refresh(), REFRESH_INTERVAL_MS)
  /**
   * Undefined until the first #show, so that the constructor's #show(false) counts as a change and
   * draws the icon.
   */
  #isFullScreen?: boolean

  constructor(parent: HTMLElement, controls: shaka.ui.Controls) {
    super(parent, controls)
    this.#button.type = 'button'
    this.#button.classList.add('shaka-fullscreen-button', 'shaka-tooltip', 'shaka-no-propagation')
    this.#button.addEventListener('click', () => {
      // A click while the controls are faded out doesn't switch the window.
      if (controls.isOpaque()) void this.#toggle()
    })
    parent.append(this.#button)
    this.#show(false)
    void this.#refresh()
  }

  override release(): void {
    // Otherwise the timer would go on polling for a button that is gone.
    clearInterval(this.#timer)
    super.release()
  }

  async #toggle(): Promise<void> {
    await window.f1rv.window.setFullScreen(!(await window.f1rv.window.isFullScreen()))
    // Updates the icon at once instead of at the next tick, up to a second later.
    await this.#refresh()
  }

  async #refresh(): Promise<void> {
    try {
      this.#show(await window.f1rv.window.isFullScreen())
    } catch (error) {
      console.warn("[player] Couldn't read whether the window is full screen", error)
    }
  }

  #show(isFullScreen: boolean): void {
    if (isFullScreen === this.#isFullScreen) return
    this.#isFullScreen = isFullScreen
    this.#button.ariaLabel = isFullScreen ? 'Exit fullscreen' : 'Fullscreen'
    const path = isFullScreen ? EXIT_ICON : ENTER_ICON
    this.#icon.use({ path, viewBox: '0 0 24 24', url: null, size: null })
  }
}
