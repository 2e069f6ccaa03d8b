/*
 * Turns a request for a stream into an open player window. It looks the content item up, picks the
 * first additional stream that fits the request, builds the player page's address from the main
 * window's address and loads it in a new window. The stream is looked up before a window is made,
 * so a failed lookup leaves no empty window behind.
 */
import type { Rectangle } from 'electron'
import { GraphQLError } from 'graphql'
import type { F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import { AvailableAlso } from '../../../shared/f1tv/enumerations.ts'
import { invariant } from '../../../shared/invariant.ts'
import { getF1TVPlayerUrl } from '../../../shared/players/playerRoute.ts'
import { globalConfig } from '../../config/store.ts'
import { getContentDetails } from '../../f1tv/contentClient.ts'
import { mainWindowUrl } from '../../mainWindowHolder.ts'
import { createPlayerWindow, DEFAULT_PLAYER_SIZE } from '../../players/playerWindow.ts'
import { loadAddress } from '../../windows/windowAddress.ts'

export interface PlayerCreateInput {
  readonly contentId: string
  readonly channelId?: number
  readonly driverTla?: string
  readonly driverNumber?: number
  readonly streamTitle?: string
  readonly bounds?: Partial<Rectangle>
  readonly fullscreen?: boolean
  readonly alwaysOnTop?: boolean
  readonly maintainAspectRatio?: boolean
}

/** Opens a player and returns its window's id. The limit on open players doesn't apply here. */
export async function createPlayer(input: PlayerCreateInput): Promise<string> {
  const { contentId, bounds, fullscreen, alwaysOnTop = false, maintainAspectRatio } = input
  const { contentDetails } = await getContentDetails({ contentId, format: AvailableAlso.WebHLS })
  const stream = contentDetails?.metadata?.additionalStreams?.find((one) => isAskedFor(one, input))
  if (!stream) {
    throw new GraphQLError("Can't find matching stream", {
      extensions: { code: 'ADDITIONAL_STREAM_NOT_FOUND' },
    })
  }

  // The player page comes from the same local server as the main window, so its address must be
  // known by now.
  invariant(mainWindowUrl, 'The local server has not started yet')
  const address = new URL(mainWindowUrl)
  // The player's route goes into the hash, while the option below goes into the query string
  // before it.
  address.hash = getF1TVPlayerUrl(stream, contentId, globalConfig)
  if (maintainAspectRatio === false) address.searchParams.set('maintainAspectRatio', 'false')

  // Later spreads win: bounds of { width: 1280 } replace the default width and keep the default
  // height.
  const player = createPlayerWindow({
    ...DEFAULT_PLAYER_SIZE,
    ...bounds,
    alwaysOnTop,
    // An explicit false would take the window's full-screen button away on macOS.
    ...(fullscreen && { fullscreen }),
  })
  // The constructor's option is a mere boolean; the level can be set only through this call.
  player.setAlwaysOnTop(alwaysOnTop, globalConfig.alwaysOnTopLevel)
  loadAddress(player, address.href)
  return String(player.id)
}

/**
 * One matching selector is enough, and selectors left out are skipped. With channelId 5 and
 * driverTla "ABC", a stream on channel 5 fits whatever its title. Without a selector nothing fits,
 * and createPlayer throws.
 */
function isAskedFor(stream: F1TVAdditionalStream, input: PlayerCreateInput): boolean {
  return [
    [input.channelId, stream.channelId],
    [input.driverNumber, stream.racingNumber],
    [input.driverTla, stream.title],
    [input.streamTitle, stream.title],
  ].some(([wanted, actual]) => wanted !== undefined && wanted === actual)
}
