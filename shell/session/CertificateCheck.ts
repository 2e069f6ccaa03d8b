import { X509Certificate } from 'node:crypto'
import { EventEmitter, once } from 'node:events'
import { Agent } from 'node:https'
import { isIP } from 'node:net'
import tls, { type DetailedPeerCertificate, type SecureContext } from 'node:tls'

export type VerifyProc = Parameters<Electron.Session['setCertificateVerifyProc']>[0]

const PROBE_TIMEOUT_MS = 5000
const REJECT = -2

let publicRoots: SecureContext | undefined

/**
 * A session's certificate verify procedure. Chromium has no hook for one, so the shell shows it the
 * certificates that it can get at. It can refuse a certificate, but not vouch for one. Emits "change".
 */
export class CertificateCheck extends EventEmitter {
  #verify: VerifyProc = null
  #agent?: Agent
  #verdictsByHost = new Map<string, Promise<boolean>>()

  constructor() {
    super()
    // Every page of the session listens.
    this.setMaxListeners(0)
  }

  get isActive(): boolean {
    return this.#verify !== null
  }

  /** For `net`: its connections are shown to the procedure before anything is sent on them. */
  get agent(): Agent {
    // The application may have changed Node's default roots, which in Electron doesn't affect `net`.
    publicRoots ??= tls.createSecureContext({
      ca: [...tls.getCACertificates('bundled'), ...tls.getCACertificates('extra')],
    })
    this.#agent ??= new Agent({
      keepAlive: true,
      secureContext: publicRoots,
      // A resumed session shows no certificate.
      maxCachedSessions: 0,
      checkServerIdentity: (hostname, leaf) =>
        tls.checkServerIdentity(hostname, leaf) ??
        (this.#allowsChain(hostname, listChain(leaf as DetailedPeerCertificate))
          ? undefined
          : new Error('net::ERR_FAILED')),
    })
    return this.#agent
  }

  setProcedure(verify: VerifyProc): void {
    if (!verify && !this.#verify) return
    this.#verify = verify
    this.#agent = undefined
    this.#verdictsByHost = new Map()
    this.emit('change')
  }

  covers(url: string): boolean {
    return this.isActive && url.startsWith('https:')
  }

  /** For pages: judges the certificate that the host shows to a connection of our own, once. */
  allowsHost(url: string): Promise<boolean> {
    const address = new URL(url)
    const verdicts = this.#verdictsByHost
    const verdict =
      verdicts.get(address.host) ??
      probe(address).then(
        (chain) => this.#allowsChain(address.hostname, chain),
        () => {
          // Chromium may still reach the host, through a proxy; its answers are checked then.
          verdicts.delete(address.host)
          return true
        },
      )
    verdicts.set(address.host, verdict)
    return verdict
  }

  /** For pages: judges the certificate that Chromium was shown. After a refusal the host isn't asked again. */
  allowsAnswer(url: string, chain: readonly Buffer[]): boolean {
    const { host, hostname } = new URL(url)
    const isAllowed = this.#allowsChain(hostname, chain)
    if (!isAllowed) this.#verdictsByHost.set(host, Promise.resolve(false))
    return isAllowed
  }

  /** `chain` is in DER, the leaf first. The procedure must answer before it returns. */
  #allowsChain(hostname: string, chain: readonly Buffer[]): boolean {
    const certificate = linkIssuers(chain)
    if (!this.#verify || !certificate) return true
    let isAllowed = false
    const request = { hostname, certificate, validatedCertificate: certificate }
    this.#verify(request as Electron.Request, (verdict) => {
      isAllowed = verdict !== REJECT
    })
    return isAllowed
  }
}

/** Shakes hands with a host and returns its chain. Nothing is sent, so it needn't be trusted. */
async function probe({ hostname, port }: URL): Promise<Buffer[]> {
  const host = hostname.replace(/^\[|\]$/g, '')
  const socket = tls.connect({
    host,
    port: Number(port || 443),
    servername: isIP(host) ? undefined : host,
    rejectUnauthorized: false,
  })
  try {
    await once(socket, 'secureConnect', { signal: AbortSignal.timeout(PROBE_TIMEOUT_MS) })
    return listChain(socket.getPeerCertificate(true))
  } finally {
    socket.destroy()
  }
}

function listChain(leaf: DetailedPeerCertificate): Buffer[] {
  const chain = new Set<DetailedPeerCertificate>()
  for (let link = leaf; link?.raw && !chain.has(link); link = link.issuerCertificate)
    chain.add(link)
  return [...chain].map(({ raw }) => raw)
}

function linkIssuers([der, ...issuers]: readonly Buffer[]): Electron.Certificate | undefined {
  if (!der) return undefined
  const data = new X509Certificate(der).toString()
  return { data, issuerCert: linkIssuers(issuers) } as Electron.Certificate
}
