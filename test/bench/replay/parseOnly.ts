// The least that loading a recording can cost: inflating, parsing and keeping its lines.

import { once } from 'node:events'
import { inflateRawSync } from 'node:zlib'

const [files] = (await once(process, 'message')) as [Map<string, Uint8Array>]

const startedAt = performance.now()
const kept = [...files].map(([name, bytes]) => {
  const lines = new TextDecoder().decode(bytes).split('\r\n').slice(0, -1)
  const values = lines.map((line) => JSON.parse(line.slice('00:00:00.000'.length)))
  if (!name.includes('.z.')) return values
  return values.map((payload) =>
    JSON.parse(inflateRawSync(Buffer.from(payload, 'base64')).toString()),
  )
})
process.send?.({ loadMs: performance.now() - startedAt, lineCount: kept.flat().length }, () =>
  process.exit(),
)
