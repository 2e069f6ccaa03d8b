/*
 * Loads a platform item with the series' access token and keeps the stream to play as separate
 * state. SWR holds the item under account, fetch function and handle, and an effect copies its
 * address into `stream` once it is known.
 */
import { useEffect, useState } from 'react'
import useSWRImmutable from 'swr/immutable'
import { isRecord } from '../../../shared/records.ts'
import type { fetchVideo, PlayableItem } from '../../components/video-platform/client.ts'

export interface ItemSource {
  /** The bridge's group for the series' tokens. */
  readonly account: keyof typeof ACCOUNT_NAMES
  readonly fetchItem: typeof fetchVideo
}

const ACCOUNT_NAMES = { indycar: 'IndyCar', fiawecPlusAuth: 'FIAWEC' }

/** The item that a handle names. `stream` stays that of the item before until its own address is known. */
export function usePlatformItem({ account, fetchItem }: ItemSource, handle: string | undefined) {
  async function load(): Promise<PlayableItem> {
    const token = (await window.f1rv[account].getTokens())?.body.access_token
    if (!token) {
      const name = ACCOUNT_NAMES[account]
      throw new Error(`No ${name} access token found. Sign in on the ${name} page, then try again`)
    }
    const { message } = await fetchItem(handle ?? '', token)
    // An object is taken for the item; a string in its place becomes the error text.
    if (isRecord(message)) return message as unknown as PlayableItem
    throw new Error(typeof message === 'string' ? message : 'The video was not found')
  }
  const {
    data: item,
    error,
    mutate,
  } = useSWRImmutable<PlayableItem, Error>(
    handle ? ['platform-item', account, fetchItem, handle] : null,
    load,
    {
      shouldRetryOnError: false,
      onError: (failure) => console.error('[player] The video was not loaded:', failure),
    },
  )

  // Handle and address are stored together, so the pair stays consistent while the next item loads
  // and `item` is `undefined`.
  const [stream, setStream] = useState<{ handle?: string; src: string }>()
  const address = item?.playback_url
  useEffect(() => {
    if (address) setStream({ handle, src: address })
  }, [handle, address])

  // A load error comes first. An item that arrived without an address is a failure as well.
  const failure =
    error?.message ?? (item && !address ? 'This video has no stream to play' : undefined)
  return { item, stream, failure, reload: () => mutate() }
}
