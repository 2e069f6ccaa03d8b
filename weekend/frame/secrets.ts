import { createHmac, randomBytes, randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { link, mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { type Certificate, makeCertificate } from './certificate.ts'

/** What is made at the first run and kept, so that sign-ins and signatures outlive a restart. */
export interface Secrets {
  readonly certificate: Certificate
  readonly certificateFile: string
  /** 32 bytes that are the same for `purpose` at every run: a signing key's seed, an API key. */
  derive(purpose: string): Buffer
}

export async function loadSecrets(directory: string): Promise<Secrets> {
  await mkdir(directory, { recursive: true })
  const stored: { seed: string; certificate: Certificate } = JSON.parse(
    await readOrCreate(join(directory, 'secrets.json'), () =>
      JSON.stringify({ seed: randomBytes(32).toString('base64'), certificate: makeCertificate() }),
    ),
  )
  const derive = (purpose: string) => createHmac('sha256', stored.seed).update(purpose).digest()

  // Named after the secrets, so that a file left from earlier ones is never taken for it.
  const fileName = `certificate-${derive('certificate file').toString('hex', 0, 4)}.pem`
  const certificateFile = join(directory, fileName)
  await readOrCreate(certificateFile, () => stored.certificate.cert)
  return { certificate: stored.certificate, certificateFile, derive }
}

/** An API key of 32 letters and digits. */
export function deriveApiKey(secrets: Secrets, purpose: string): string {
  return secrets.derive(purpose).toString('hex', 0, 16)
}

export function deriveUuid(secrets: Secrets, purpose: string): string {
  return deriveApiKey(secrets, purpose).replace(/(.{8})(.{4}).(.{3}).(.{3})/, '$1-$2-4$3-8$4-')
}

/** When several weekends start at once, one links its finished file into place and all read that. */
async function readOrCreate(file: string, make: () => string): Promise<string> {
  if (!existsSync(file)) {
    const draft = `${file}.${randomUUID()}`
    await writeFile(draft, make(), { mode: 0o600 })
    try {
      await link(draft, file)
    } catch (error) {
      if (!existsSync(file)) throw error
    } finally {
      await rm(draft)
    }
  }
  return readFile(file, 'utf8')
}
