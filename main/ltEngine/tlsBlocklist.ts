import { TLS_BLOCKLIST_ARG } from '../../shared/liveTiming/engineProtocol.ts'
import { nodeCaStoreFilter } from '../tls/caStoreFilter.ts'
import { sanitiseSpkiList } from '../tls/configuredSpkis.ts'

/** Removes these keys' roots, and the built-in ones, from what this process trusts. */
export function applyTlsBlocklist(spkis: readonly string[]): void {
  nodeCaStoreFilter('live-timing engine').apply(sanitiseSpkiList(spkis))
}

export function readTlsBlocklistArgument(argv: readonly string[]): string[] {
  const argument = argv.find((one) => one.startsWith(TLS_BLOCKLIST_ARG))
  return argument?.slice(TLS_BLOCKLIST_ARG.length).split(',').filter(Boolean) ?? []
}
