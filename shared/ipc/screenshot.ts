export enum ScreenshotChannel {
  CAPTURE_CARD = 'screenshot:capture-card',
  GET_SPEC = 'screenshot:get-spec',
  READY = 'screenshot:ready',
  FAILED = 'screenshot:failed',
}

export interface ScreenshotRequests {
  [ScreenshotChannel.CAPTURE_CARD]: (spec: unknown) => void
  [ScreenshotChannel.GET_SPEC]: (captureId: string) => unknown
}

export interface ScreenshotPosts {
  [ScreenshotChannel.READY]: (captureId: string) => void
  [ScreenshotChannel.FAILED]: (captureId: string, message: string) => void
}
