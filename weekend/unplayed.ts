import type { Frame } from './frame/frame.ts'

/** Answers 404 for what the weekend doesn't play, so that no request leaves this machine. */
export async function startUnplayed(frame: Frame) {
  const { origin } = await frame.listen('unplayed', { cors: true })
  return {
    sportWebsite: origin,
    chromeDownloadPage: `${origin}/chrome`,
    analyticsTagLoader: `${origin}/analytics`,
  }
}
