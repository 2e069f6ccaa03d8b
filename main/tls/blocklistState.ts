/*
 * Holds the current TLS blocklist and tells others when it changes. Each settings change rebuilds
 * the list from the configured layers; if its identity differs, the state is replaced, this
 * process's trusted roots are filtered, and the listeners are told. There are two audiences: one
 * gets the whole blocklist, the other just the configured keys that Node may remove from its
 * roots. Listeners aren't called on registration, so they have to read the current value
 * themselves.
 */
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import type { Remover } from '../../shared/remover.ts'
import { getTlsBlockedSpkiLayers, onMainConfigChange } from '../config/store.ts'
import { nodeCaStoreFilter } from './caStoreFilter.ts'
import {
  blocklistKey,
  createTlsBlocklist,
  exemptHostsFromConfig,
  type TlsBlocklist,
} from './chainCheck.ts'
import { describeDroppedSpkis, readConfiguredSpkisSafely } from './configuredSpkis.ts'
import { BUILTIN_BLOCKED_SPKI_SHA256, PROTECTED_ROOT_SPKI_SHA256 } from './knownKeys.ts'
import { splitProtectedRoots } from './spki.ts'

type Listener<Value> = (value: Value) => void

// From the built-in settings: pointing `f1rvAPIEndpoint` elsewhere gains no exemption for that host.
const exemptHosts = exemptHostsFromConfig(defaultConfig)
const blocklistListeners = new Set<Listener<TlsBlocklist>>()
const extrasListeners = new Set<Listener<readonly string[]>>()
const warnOfDropped = createChangeWarner()
const warnOfProtected = createChangeWarner()

let blocklist = createTlsBlocklist([], exemptHosts)
let extras: readonly string[] = []
/**
 * The list starts out empty, so a first refresh without configured keys would look unchanged. This
 * flag lets it through, or the built-in keys wouldn't be removed from Node's roots at start.
 */
let hasRefreshed = false

/** Keeps the blocklist, and this process's trusted roots, in step with the settings. */
export function startTlsBlocklist(): Remover {
  refreshTlsBlocklist()
  // The remover only stops following the settings; the blocklist and the filtered roots stay as
  // they are.
  return onMainConfigChange(refreshTlsBlocklist)
}

export function currentTlsBlocklist(): TlsBlocklist {
  return blocklist
}

/** The configured keys that a Node process removes from its trusted roots. */
export function nodeTlsBlocklistExtras(): readonly string[] {
  return extras
}

export function onTlsBlocklistChange(listener: Listener<TlsBlocklist>): Remover {
  blocklistListeners.add(listener)
  return () => void blocklistListeners.delete(listener)
}

export function onNodeTlsBlocklistChange(listener: Listener<readonly string[]>): Remover {
  extrasListeners.add(listener)
  return () => void extrasListeners.delete(listener)
}

/** Returns whether the blocklist changed. */
function refreshTlsBlocklist(): boolean {
  const configured = readConfiguredSpkisSafely(getTlsBlockedSpkiLayers)
  if ('error' in configured) {
    console.error(
      "[tls] Couldn't read tlsBlockedSpkiSha256 from the config, so only the built-in list applies",
      configured.error,
    )
  }
  // Comes before the early return, because a new malformed entry changes the warning but not the
  // list.
  warnOfDropped(describeDroppedSpkis(configured))

  const next = createTlsBlocklist(configured.spkis, exemptHosts)
  if (hasRefreshed && blocklistKey(next) === blocklistKey(blocklist)) return false
  hasRefreshed = true
  // Set before anyone is notified, since listeners read it back through `currentTlsBlocklist`.
  blocklist = next
  console.info(
    `[tls] Blocking ${BUILTIN_BLOCKED_SPKI_SHA256.size} built-in key(s) and ${next.configured.size} from config`,
  )

  // Protected roots stay in `next`, so sessions still refuse them; they are left out only for
  // Node.
  const { removable, ignored } = splitProtectedRoots(configured.spkis)
  warnOfProtected(describeKeptRoots(ignored))
  nodeCaStoreFilter('main').apply(removable)
  // The blocklist can change while this part doesn't, for example when only a protected root is
  // added. Its listeners then hear nothing.
  if (removable.join(',') !== extras.join(',')) {
    extras = removable
    notify(extrasListeners, removable)
  }
  notify(blocklistListeners, next)
  return true
}

function describeKeptRoots(spkis: readonly string[]): string | undefined {
  if (spkis.length === 0) return undefined
  const names = spkis.map((spki) => PROTECTED_ROOT_SPKI_SHA256.get(spki)).join(', ')
  const roots = spkis.length === 1 ? 'this root' : 'these roots'
  return `[tls] Kept ${names} in Node's trusted list despite tlsBlockedSpkiSha256: the app's API certificates come from ${roots}`
}

/** Returns a function that logs a warning unless its previous call had the same one. */
function createChangeWarner(): (warning: string | undefined) => void {
  // A call without a warning resets this, so a problem that goes away and returns is logged again.
  let previous: string | undefined
  return (warning) => {
    if (warning && warning !== previous) console.warn(warning)
    previous = warning
  }
}

function notify<Value>(listeners: ReadonlySet<Listener<Value>>, value: Value): void {
  // Iterates over a copy, so a listener that adds or removes listeners doesn't affect the current
  // round. One that throws is logged and doesn't stop the others.
  for (const listener of [...listeners]) {
    try {
      listener(value)
    } catch (error) {
      console.error('[tls] blocklist listener failed', error)
    }
  }
}
