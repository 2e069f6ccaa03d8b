import type { F1TVAdditionalStream } from '../f1tv/contentModel.ts'
import { AdditionalStreamType } from '../f1tv/enumerations.ts'
import type { DriverData, StreamData } from './records.ts'
import { getObcDriverInfo } from './streamData.ts'

/** How a saved or an open player names its stream. A player that never loaded one names none. */
export interface StreamIdentity {
  readonly streamData?: Pick<StreamData, 'title' | 'channelId' | 'type'>
  readonly driverData?: Pick<DriverData, 'driverNumber' | 'tla'>
}

/** The feed of a content that corresponds to the one a saved player showed, in any session. */
export function findF1TVStreamForPlayer(
  streams: readonly F1TVAdditionalStream[],
  saved: StreamIdentity,
): F1TVAdditionalStream | undefined {
  const identify = (stream: F1TVAdditionalStream) => ({
    streamData: stream,
    driverData: getObcDriverInfo(stream),
  })
  return findSameStream(streams, identify, saved)
}

/** A match by name is preferred, because numbers pass from one driver or feed to another. */
export function findSameStream<Item>(
  list: readonly Item[],
  identify: (item: Item) => StreamIdentity,
  saved: StreamIdentity,
): Item | undefined {
  const type = saved.streamData?.type
  const candidates = list.filter((item) => type && identify(item).streamData?.type === type)
  const findBy = (key: (identity: StreamIdentity) => unknown) =>
    key(saved) ? candidates.find((item) => key(identify(item)) === key(saved)) : undefined
  return findBy(getName) ?? findBy(getNumber)
}

// A player that was switched from a camera to a main feed can still carry the camera's driver.
function getName({ streamData, driverData }: StreamIdentity): string | undefined {
  const isCamera = streamData?.type === AdditionalStreamType.Obc
  return (isCamera && driverData?.tla) || streamData?.title
}

/** A camera's channel isn't used: in another session it can carry another driver. */
function getNumber({ streamData, driverData }: StreamIdentity): number | undefined {
  const isCamera = streamData?.type === AdditionalStreamType.Obc
  return isCamera ? driverData?.driverNumber : streamData?.channelId
}
