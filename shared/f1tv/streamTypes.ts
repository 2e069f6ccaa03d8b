/**
 * Lists the stream formats by protocol and derives a `_SINGLE` twin for each, so that the
 * `StreamType` type and the two exported lists grow from the same names.
 */
const HLS_BASE_NAMES = [
  'HDR_UHD_CMAF',
  'HDR_UHD_CMAFWV',
  'HDR_UHD_CMAFFP',
  'HDR_UHD_HLS',
  'HDR_UHD_HLSFP',
  'HDR_UHD_HLSCK',
  'HDR_HD_CMAF',
  'HDR_HD_CMAFWV',
  'HDR_HD_CMAFFP',
  'HDR_HD_HLS',
  'HDR_HD_HLSCK',
  'HDR_HD_HLSFP',
  'SDR_HD_CMAF',
  'SDR_HD_CMAFWV',
  'SDR_HD_CMAFFP',
  'SDR_HD_HLS',
  'SDR_HD_HLSFP',
  'SDR_HD_HLSCK',
  'MULTICMAF',
  'MULTICMAFWV',
  'MULTICMAFFP',
  'HLS',
  'HLSFP',
] as const

const DASH_BASE_NAMES = [
  'HDR_UHD_DASH',
  'HDR_UHD_DASHWV',
  'HDR_HD_DASH',
  'HDR_HD_DASHWV',
  'SDR_HD_DASH',
  'SDR_HD_DASHWV',
  'DASH',
  'DASHWV',
] as const

type BaseName = (typeof HLS_BASE_NAMES | typeof DASH_BASE_NAMES)[number]

/** The format that a playback answer names. It only decides whether a stream plays as HLS or DASH. */
export type StreamType = BaseName | `${BaseName}_SINGLE`

export const hlsStreamTypes = withSingleTwins(HLS_BASE_NAMES)
export const dashStreamTypes = withSingleTwins(DASH_BASE_NAMES)

/**
 * Puts each twin right after its base name: 'DASH' gives 'DASH', 'DASH_SINGLE', and the 8 DASH
 * names give 16 entries. The inner `as const` keeps the literal types that `StreamType` needs.
 */
function withSingleTwins(names: readonly BaseName[]): readonly StreamType[] {
  return names.flatMap((name) => [name, `${name}_SINGLE`] as const)
}
