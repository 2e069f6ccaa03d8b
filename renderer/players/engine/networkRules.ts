import { invariant } from '../../../shared/invariant.ts'
import type { OpenPlayerSource } from '../sources/openPlayerSource.ts'
import {
  describeRefusal,
  getRefusedResponse,
  isConcurrencyRefusal,
  isFinalRefusal,
  isLicenseRefusal,
  isMissingSubtitles,
  type RefusedResponse,
} from './engineErrors.ts'
import { onEngineEvent } from './engineEvents.ts'
import { shaka } from './shaka.ts'

export interface RefusalListeners {
  /** The account has too many streams open. Called once for a source. */
  onConcurrencyError?(response: RefusedResponse): void
  /** The licence server answered 403. Called once for a source. */
  onDRMLicenseError?(response: RefusedResponse): void
}

interface NetworkRuleOptions extends RefusalListeners {
  readonly source: OpenPlayerSource
}

/** Left to itself, the engine tries every other quality and goes on asking for a live manifest. */
export const GIVE_UP_SETTINGS = {
  streaming: { maxDisabledTime: 0 },
  manifest: { raiseFatalErrorOnManifestUpdateRequestFailure: true },
}

/** The attempts take about 1 s, so subtitles that lose one segment after the other don't fall behind the picture. */
const SUBTITLE_ATTEMPTS = 3
const EMPTY_SUBTITLES = 'data:text/vtt,WEBVTT'

/** Prepares a player's requests, and deals with those that are refused. */
export function installNetworkRules(
  player: shaka.Player,
  getOptions: () => NetworkRuleOptions,
): void {
  const network = player.getNetworkingEngine()
  invariant(network, 'The player has no networking engine')

  network.registerRequestFilter((type, request) => {
    const [address] = request.uris
    if (address) request.uris[0] = address.replace(/%3A/gi, ':')
    if (type === shaka.net.NetworkingEngine.RequestType.LICENSE) {
      getOptions().source.onLicenseRequest?.(request)
    }
  })

  onEngineEvent(network, 'retry', (event) => {
    const response = getRefusedResponse(event.error)
    if (response && isFinalRefusal(response)) event.preventDefault()
  })

  // The engine ends the subtitles when it can't get one of their segments. It reads the address again for each attempt,
  // so the next one gets an empty segment. What a live stream lacks at first may come in a moment.
  onEngineEvent(player, 'downloadfailed', ({ error, request }) => {
    if (!isMissingSubtitles(error, request)) return
    const mayComeYet = player.isDynamic() && request.attempt + 1 < SUBTITLE_ATTEMPTS
    if (!mayComeYet) request.uris = [EMPTY_SUBTITLES]
  })

  // Response filters never see a refusal. This event does, for each of the requests under way.
  const told = new Set<keyof RefusalListeners>()
  onEngineEvent(player, 'downloadfailed', ({ error }) => {
    const response = getRefusedResponse(error)
    const listener = response && getListenerName(response)
    if (!listener || told.has(listener)) return
    told.add(listener)
    console.warn(`[player] Received ${describeRefusal(response)}`)
    if (isConcurrencyRefusal(response)) player.configure(GIVE_UP_SETTINGS)
    getOptions()[listener]?.(response)
  })
}

function getListenerName(response: RefusedResponse): keyof RefusalListeners | undefined {
  if (isConcurrencyRefusal(response)) return 'onConcurrencyError'
  return isLicenseRefusal(response) ? 'onDRMLicenseError' : undefined
}
