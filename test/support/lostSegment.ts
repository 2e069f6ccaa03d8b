import type { Weekend } from '../../weekend/weekend.ts'

/** Loses the next segment that a live feed's player will ask for, on a track or on all that the pattern fits. */
export async function loseNextSegment(
  { control }: Weekend,
  channelId: number,
  track: string,
): Promise<void> {
  const folder = `/${channelId}/.*/${track}`
  const requests = await control.getRequests({ service: 'video', path: `${folder}/\\d+\\.m4s` })
  const latest = Math.max(...requests.map(({ url }) => Number(/(\d+)\.m4s$/.exec(url)?.[1])))
  const path = `${folder}/${latest + 1}\\.m4s`
  await control.addFault({ service: 'video', path, type: 'refuse', status: 404 })
}

/** Loses the picture of a live feed's last half minute and of its next six seconds, for whoever opens it now. */
export async function loseNewestPictures({ control }: Weekend, channelId: number): Promise<void> {
  const { url } = await control.getStream({ isLive: true, channelId, format: 'hls' })
  const playlist = await fetch(new URL('360p/playlist.m3u8', url)).then((answer) => answer.text())
  const newest = Number(playlist.match(/\d+(?=\.m4s)/g)?.at(-1))
  const lost = Array.from({ length: 18 }, (_, index) => newest - 14 + index)
  const path = `/${channelId}/.*\\d+p/(${lost.join('|')})\\.m4s`
  await control.addFault({ service: 'video', path, type: 'refuse', status: 404 })
}
