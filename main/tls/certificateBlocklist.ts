import { app, type Certificate, type Request, type Session, session } from 'electron'
import type { Remover } from '../../shared/remover.ts'
import { currentTlsBlocklist, onTlsBlocklistChange } from './blocklistState.ts'
import { type BlockedSpki, type ChainCheck, checkChain } from './chainCheck.ts'
import { BUILTIN_BLOCKED_SPKI_SHA256 } from './knownKeys.ts'

// The verdicts of a verify procedure.
const REJECT = -2
const USE_SHELL_RESULT = -3

const MAX_CHAIN_LENGTH = 16

/** Has every session, present or future, refuse certificates whose chain holds a blocked key. */
export function registerCertificateBlocklist(): Remover {
  const sessions = new Set<Session>()
  const logged = new Set<string>()

  function warnOnce(identity: string, warning: string): void {
    if (!logged.has(identity)) console.warn(warning)
    logged.add(identity)
  }

  function verify(request: Request, answer: (verdict: number) => void): void {
    const { hostname } = request
    const { blocked, exempted } = checkRequest(request)
    if (blocked) warnOnce(`${hostname} ${blocked.spki}`, describeBlock(hostname, blocked))
    if (exempted) {
      warnOnce(
        `${hostname} ${exempted.spki} exempt`,
        `[tls] Not blocking ${hostname}, although its chain has ${exempted.name} from tlsBlockedSpkiSha256: the app's own API hosts are exempt`,
      )
    }
    answer(blocked ? REJECT : USE_SHELL_RESULT)
  }

  function install(target: Session): void {
    sessions.add(target)
    // Without a key the procedure would refuse nothing, and yet it would delay requests.
    const hasKeys = BUILTIN_BLOCKED_SPKI_SHA256.size + currentTlsBlocklist().configured.size > 0
    target.setCertificateVerifyProc(hasKeys ? verify : null)
  }

  install(session.defaultSession)
  app.on('session-created', install)
  const stopFollowing = onTlsBlocklistChange(() => {
    logged.clear()
    for (const tracked of sessions) install(tracked)
    console.info(
      `[tls] Blocklist changed: updated the verify proc on ${sessions.size} session(s); hosts already verified pick it up on restart`,
    )
  })

  return () => {
    stopFollowing()
    app.off('session-created', install)
    for (const tracked of sessions) tracked.setCertificateVerifyProc(null)
    sessions.clear()
  }
}

/** A check that fails blocks nothing: the shell's own verification still decides. */
function checkRequest({ hostname, certificate, validatedCertificate }: Request): ChainCheck {
  try {
    // The root is usually only in the chain that the shell has built, not in the one that was sent.
    const chain = [...followIssuers(certificate), ...followIssuers(validatedCertificate)]
    return checkChain(chain, currentTlsBlocklist(), hostname)
  } catch (error) {
    console.error('[tls] Certificate blocklist check failed', error)
    return {}
  }
}

function followIssuers(leaf: Certificate | undefined): string[] {
  const chain: string[] = []
  for (let link = leaf; link && chain.length < MAX_CHAIN_LENGTH; link = link.issuerCert) {
    chain.push(link.data)
    if (link.issuerCert?.data === link.data) break
  }
  return chain
}

function describeBlock(hostname: string, { spki, name, builtin }: BlockedSpki): string {
  const reason = builtin
    ? `it's issued through ${name}, a compromised CA`
    : `its chain has ${name} (${spki}) from tlsBlockedSpkiSha256`
  return `[tls] Blocked the certificate for ${hostname}: ${reason}`
}
