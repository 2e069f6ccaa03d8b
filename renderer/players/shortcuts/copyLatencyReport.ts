import { invariant } from '../../../shared/invariant.ts'

/** Copies every open player's record, with `diff`: its seconds behind the international feed. */
export async function copyLatencyReport(): Promise<void> {
  const players = await window.f1rv.layouts.getPlayerState(true)
  const reference = players.find(({ streamData }) => streamData.title === 'INTERNATIONAL')
  invariant(reference, 'INTERNATIONAL player not found')

  const report = players.map((player) => ({
    ...player,
    diff: (player.liveLatency ?? 0) - (reference.liveLatency ?? 0),
  }))
  const text = JSON.stringify(report)
  console.info('[player] live latencies:', text)
  await window.f1rv.utils.copyToClipboard(text)
}
