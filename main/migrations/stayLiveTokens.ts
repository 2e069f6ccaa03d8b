import { app } from 'electron'
import { getSecret, hasSecret, readLegacyMaybeEncrypted, setSecret } from '../auth/secretStore.ts'
import {
  FIAWEC_PLUS_STAYLIVE_CONFIG,
  INDYCAR_STAYLIVE_CONFIG,
  type StayLiveAuthConfig,
} from '../auth/stayLive/providers.ts'
import type { Recorder } from './migration.ts'

/** Copies the two video sites' tokens into the secret store. Their old files stay. */
export async function migrateStayLiveTokens(record: Recorder): Promise<void> {
  // Until the shell is ready it reports no encryption, and the tokens would be stored in the clear.
  await app.whenReady()
  for (const provider of [INDYCAR_STAYLIVE_CONFIG, FIAWEC_PLUS_STAYLIVE_CONFIG]) {
    await copyToken(provider).catch((error) =>
      console.error(
        `[migrations] Failed to migrate ${provider.secretKey} token to secure store`,
        error,
      ),
    )
  }
  await record()
}

async function copyToken({ secretKey, legacyAuthFile }: StayLiveAuthConfig): Promise<void> {
  if (await hasSecret(secretKey)) return
  const token = await readLegacyMaybeEncrypted(legacyAuthFile)
  if (!token) return
  await setSecret(secretKey, token)
  if ((await getSecret(secretKey)) !== token) {
    console.warn(
      `[migrations] Secure-store re-write for ${secretKey} did not verify; keeping legacy token`,
    )
  }
}
