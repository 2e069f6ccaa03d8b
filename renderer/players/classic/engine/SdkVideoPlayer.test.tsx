/*
 * Holds the player in its loading state with an `attach` that never settles, then checks the
 * spinner's computed animation.
 */
import { expect, test, vi } from 'vitest'
import { renderPage } from '../../../../test/support/pages.tsx'
import { LOADING_ATTRIBUTE } from '../../engine/playback.ts'
import { shaka } from '../../engine/shaka.ts'
import { SdkVideoPlayer } from './SdkVideoPlayer.tsx'

test('the spinner waits for 5 s while the source loads, too', async () => {
  vi.spyOn(shaka.Player.prototype, 'attach').mockReturnValue(new Promise(() => {}))
  const { container } = await renderPage(<SdkVideoPlayer source={{ withCredentials: true }} />)
  const spinner = container.querySelector(`[${LOADING_ATTRIBUTE}] .shaka-spinner-container`)
  // A missing spinner fails here too, since `expect` then receives null instead of a string.
  expect(spinner && getComputedStyle(spinner).animation).toContain(' 5s ')
})
