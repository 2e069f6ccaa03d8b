/*
 * Fetches the current poll at an interval and casts votes in it. The config holds the device id,
 * obtained at the first vote, and the chosen option under each poll's id, from which `votedFor` is
 * worked out again on every render.
 */
import useSWR from 'swr'
import { services } from '../../../shared/services.ts'
import { pollEvery } from '../../main_window/kit/polling.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { fetchCurrentPoll, registerDevice, sendVote } from './pollService.ts'

export type CurrentPoll = ReturnType<typeof usePoll>

const REFRESH_MS = 30_000

/** The current poll, kept fresh, and this installation's one vote in it. */
export function usePoll() {
  const { config, updateConfig } = useConfig()
  const baseUrl = config.dotdAPIBaseURL || services.dotdAPI
  const {
    data: poll,
    error,
    mutate,
  } = useSWR(
    baseUrl ? { type: 'driver-of-the-day', baseUrl } : null,
    (key) => fetchCurrentPoll(key.baseUrl),
    pollEvery(REFRESH_MS),
  )

  async function vote(optionId: string): Promise<void> {
    if (!baseUrl || !poll) return
    const deviceId = config.dotdDeviceId ?? (await registerDevice(baseUrl))
    // Stored before the vote is sent, so that another try after a refusal uses the same id and
    // doesn't register again.
    await updateConfig({ dotdDeviceId: deviceId })
    // The vote may be refused because the poll has just closed.
    await sendVote(baseUrl, poll.id, { deviceId, optionId }).finally(() => void mutate())
    // Reached only when the service took the vote; a refusal leaves the poll unvoted. The votes in
    // other polls are copied over.
    await updateConfig(({ dotdVotes }) => ({ dotdVotes: { ...dotdVotes, [poll.id]: optionId } }))
  }

  const votedFor = poll?.options.find(({ id }) => id === config.dotdVotes[poll.id])
  return { isSetUp: Boolean(baseUrl), poll, error: error as Error | undefined, votedFor, vote }
}
