/**
 * Decides by title and live status which prompt a player shows; `onAnyVideo` waives both
 * conditions, though "F1 LIVE" keeps its own role because it's tested first.
 */
export type DotdPromptRole = 'international' | 'f1-live'

interface PlayedStream {
  readonly streamTitle?: string
  readonly contentSubtype?: string
  readonly onAnyVideo: boolean
}

/** Returns `undefined` for a player that shows no prompt. */
export function dotdPromptRoleForStream({
  streamTitle,
  contentSubtype,
  onAnyVideo,
}: PlayedStream): DotdPromptRole | undefined {
  if (!onAnyVideo && contentSubtype !== 'LIVE') return undefined
  if (streamTitle === 'F1 LIVE') return 'f1-live'
  return streamTitle === 'INTERNATIONAL' || onAnyVideo ? 'international' : undefined
}
