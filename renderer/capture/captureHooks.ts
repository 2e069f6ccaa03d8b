import { useEffect, useState } from 'react'
import { errorMessage } from '../../shared/errors.ts'
import { CAPTURE_ID_PARAMETER, type ShareCardType } from '../../shared/ipc/screenshot.ts'
import { readAddressParameter } from '../main_window/kit/addressParameter.ts'

/** The props of the card that this window was opened for; `undefined` until they have arrived. */
export function useCaptureSpec<Props extends object>(type: ShareCardType): Props | undefined {
  const [props, setProps] = useState<Props>()
  useEffect(() => {
    window.f1rv.screenshot
      .getCaptureSpec(getCaptureId())
      .then((spec) => {
        if (spec?.type !== type) throw new Error(`This capture has no ${type} card`)
        setProps(spec.props as Props)
      })
      .catch(reportCaptureFailure)
  }, [type])
  return props
}

/** Tells the main process to take the picture, once the card is drawn with its fonts and images. */
export function useCaptureSettled(isDrawn: boolean): void {
  useEffect(() => {
    if (!isDrawn) return
    void whenSettled().then(() => window.f1rv.screenshot.notifyCaptureReady(getCaptureId()))
  }, [isDrawn])
}

export function reportCaptureFailure(error: unknown): void {
  window.f1rv.screenshot.notifyCaptureFailed(getCaptureId(), errorMessage(error))
}

async function whenSettled(): Promise<void> {
  // A font starts loading only when text that needs it is laid out.
  document.body.getBoundingClientRect()
  // A card with a broken image is still better than none.
  const images = [...document.images].map((image) => {
    image.loading = 'eager'
    return image.decode()
  })
  await Promise.allSettled([document.fonts.ready, ...images])
}

function getCaptureId(): string {
  return readAddressParameter(CAPTURE_ID_PARAMETER) ?? ''
}
