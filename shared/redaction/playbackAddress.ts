import { notNull } from '../notNull.ts'
import { services } from '../services.ts'

const markers = [
  ...services.videoHosts.map((host) => `${host.replace(/^\*\./, '')}/v2`),
  services.videoHostPrefix,
].filter(notNull)

/** Matches a text that holds the address of a stream, whose path is an access token. */
export const PLAYBACK_URI_REGEX = new RegExp(
  markers.map((marker) => RegExp.escape(marker)).join('|') || '(?!)',
  'i',
)
