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
