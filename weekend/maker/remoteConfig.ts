/*
 * Serves the remote configuration as signed JSON to clients that present the expected headers,
 * platform, version and tier. The layers and the signature flaw are shared state: setRemoteConfig
 * replaces both, and the next request answers with them.
 */
import type { Router } from 'express'
import { requireFields, requireHeaders } from '../frame/checks.ts'
import type { Secrets } from '../frame/secrets.ts'
import { DAY_MS } from '../session/calendar.ts'
import { createSigners, type Signer, signAnswer } from './signing.ts'

interface RemoteLayers {
  readonly default_config?: Readonly<Record<string, unknown>>
  readonly override_config?: Readonly<Record<string, unknown>>
}

/** "tampered": the body is changed after signing. "stale": signed 31 days ago. */
type SignatureFlaw = 'unsigned' | 'tampered' | 'stale'

export function serveRemoteConfig(routes: Router, secrets: Secrets) {
  const signers = createSigners(secrets)
  let layers: RemoteLayers = { default_config: {}, override_config: {} }
  let flaw: SignatureFlaw | undefined

  routes.get('/api/v1/ota-config/:platform/:version', (request, response) => {
    requireHeaders(request, {
      'user-agent': /^rv\/v\S+ platform\/(darwin|linux|win32)$/,
      'x-requested-with': 'com.ravelton.app',
    })
    requireFields(request.params, {
      platform: /^(darwin_\w+|linux|win32)$/,
      version: /^\d+\.\d+\.\d+/,
    })
    requireFields(request.query, {
      f1tv_entitlement: /^(OPS|VIP|PREMIUM|PRO|ACCESS|REG|ANONYMOUS)$/,
    })

    // Turned into text once, so that the signature and the answer concern the same bytes.
    const body = JSON.stringify(layers)
    const createdTs = Date.now() - (flaw === 'stale' ? 31 * DAY_MS : 0)
    if (flaw !== 'unsigned')
      response.set(signAnswer(signers, { path: request.path, body, createdTs }))
    // A space at the end leaves the JSON readable, but its digest no longer matches the signed
    // one.
    response.type('json').send(flaw === 'tampered' ? `${body} ` : body)
  })

  const toKeys = ({ keyid, publicKey }: Signer) => [{ keyid, publicKey }]
  return {
    devOtaKeys: { 'ml-dsa-65': toKeys(signers[0]), ed25519: toKeys(signers[1]) },
    calls: {
      // Leaving out the flaw ends an earlier one.
      setRemoteConfig(nextLayers: RemoteLayers, signatureFlaw?: SignatureFlaw) {
        layers = nextLayers
        flaw = signatureFlaw
      },
    },
  }
}
