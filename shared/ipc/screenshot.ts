export enum ScreenshotChannel {
  CAPTURE_CARD = 'screenshot:capture-card',
  GET_SPEC = 'screenshot:get-spec',
  READY = 'screenshot:ready',
  FAILED = 'screenshot:failed',
}

/** The routes of the capture page. */
export type ShareCardType =
  | 'driver-of-the-day'
  | 'race-control-message'
  | 'radio-transcription'
  | 'telemetry-comparison'

/** What a share card shows. The props cross processes, so they hold data and no functions. */
export interface ShareCardSpec<Props extends object = object> {
  readonly type: ShareCardType
  readonly props: Props
}

/** The query parameter that tells the capture page which capture it is rendering. */
export const CAPTURE_ID_PARAMETER = 'capture'

export interface ScreenshotRequests {
  [ScreenshotChannel.CAPTURE_CARD]: (spec: ShareCardSpec) => void
  [ScreenshotChannel.GET_SPEC]: (captureId: string) => ShareCardSpec | undefined
}

export interface ScreenshotPosts {
  [ScreenshotChannel.READY]: (captureId: string) => void
  [ScreenshotChannel.FAILED]: (captureId: string, message: string) => void
}
