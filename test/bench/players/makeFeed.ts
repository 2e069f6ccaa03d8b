import { LOOP_SECONDS, SEGMENT_SECONDS } from '../../../weekend/video/loop.ts'

/**
 * Fetches one loop of an HLS feed in every size. The weekend makes a segment when it is first asked
 * for, and that work would fall on whichever side came first to a size.
 */
export async function makeFeed(manifest: string): Promise<void> {
  for (const playlist of await readAddresses(manifest)) {
    const segments = await readAddresses(playlist)
    for (const segment of segments.slice(-LOOP_SECONDS / SEGMENT_SECONDS)) {
      await (await fetch(segment)).arrayBuffer()
    }
  }
}

async function readAddresses(playlist: string): Promise<string[]> {
  const text = await (await fetch(playlist)).text()
  return (text.match(/^[^#\s].*/gm) ?? []).map((line) => new URL(line, playlist).href)
}
