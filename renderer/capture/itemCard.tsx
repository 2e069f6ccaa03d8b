import type { ComponentType } from 'react'
import type { ShareCardType } from '../../shared/ipc/screenshot.ts'
import { CapturePageFrame } from './CapturePageFrame.tsx'
import { useCaptureSettled, useCaptureSpec } from './captureHooks.ts'

const WIDTH_PX = 640

/** Makes a card that shows one item as it is on screen, without its buttons. */
export function itemCard<Props extends { readonly forScreenshot?: boolean }>(
  type: ShareCardType,
  Item: ComponentType<Props>,
): ComponentType {
  return function ItemCard() {
    const props = useCaptureSpec<Props>(type)
    useCaptureSettled(props !== undefined)
    if (!props) return null
    return (
      <CapturePageFrame width={WIDTH_PX}>
        <Item {...props} forScreenshot />
      </CapturePageFrame>
    )
  }
}
