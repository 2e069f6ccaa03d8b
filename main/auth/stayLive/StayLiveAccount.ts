import { session } from 'electron'
import type {
  StayLiveTokens,
  StayLiveUser,
  StayLiveUserResult,
} from '../../../shared/ipc/stayLiveAuth.ts'
import { requireService } from '../../../shared/services.ts'
import {
  deleteLegacyMaybeEncrypted,
  deleteSecret,
  getSecret,
  readLegacyMaybeEncrypted,
  setSecret,
} from '../secretStore.ts'
import { lookUpUser, renewToken } from './platform.ts'
import type { StayLiveAuthConfig } from './providers.ts'

/** A token response that holds an access token, and its expiry when that is known already. */
export type Grant = Pick<StayLiveTokens, 'body'> & Partial<StayLiveTokens>

const USER_CACHE_MS = 300_000

/** The user's account with one of the platform's sites. */
export class StayLiveAccount {
  readonly #config: StayLiveAuthConfig
  #cached: { readonly user: StayLiveUser; readonly fetchedAt: number } | undefined
  #renewal: Promise<StayLiveTokens | undefined> | undefined
  /** Grows with each sign-in and sign-out, which a response to an earlier request must not undo. */
  #generation = 0
  /** The tokens of the last sign-in, unless a sign-out followed. */
  #lastSignIn: Promise<StayLiveTokens | undefined> | undefined

  constructor(config: StayLiveAuthConfig) {
    this.#config = config
  }

  async getTokens(): Promise<StayLiveTokens | null> {
    const { secretKey, legacyAuthFile } = this.#config
    const text = (await getSecret(secretKey)) ?? (await readLegacyMaybeEncrypted(legacyAuthFile))
    return text ? JSON.parse(text) : null
  }

  /** Nothing when the platform refuses, which signs the user out. Callers share a running renewal. */
  renewTokens(): Promise<StayLiveTokens | undefined> {
    this.#renewal ??= this.#renew().finally(() => {
      this.#renewal = undefined
    })
    return this.#renewal
  }

  /** While the platform doesn't answer, the user as last seen. */
  async getUser(refresh: boolean): Promise<StayLiveUserResult> {
    if (!refresh && this.#cached && Date.now() - this.#cached.fetchedAt < USER_CACHE_MS) {
      return { user: this.#cached.user }
    }
    const accessToken = (await this.getTokens())?.body.access_token
    if (!accessToken) {
      this.#cached = undefined
      return { user: null }
    }
    return (await this.#fetchUser(accessToken, false)) ?? this.#renewAndFetchUser()
  }

  async signIn(grant: Grant): Promise<void> {
    this.#generation++
    this.#lastSignIn = this.#store(grant)
    await this.#lastSignIn
  }

  async signOut(): Promise<void> {
    this.#generation++
    this.#lastSignIn = undefined
    this.#cached = undefined
    try {
      await session.fromPartition(this.#config.partition).clearStorageData()
      await deleteSecret(this.#config.secretKey)
      await deleteLegacyMaybeEncrypted(this.#config.legacyAuthFile)
    } catch (error) {
      console.error('[staylive] signing out failed:', error)
    }
  }

  async #renew(): Promise<StayLiveTokens | undefined> {
    const generation = this.#generation
    const refreshToken = (await this.getTokens())?.body.refresh_token
    const body = refreshToken
      ? await renewToken(refreshToken, requireService(this.#config.site))
      : {}
    if (generation !== this.#generation) return this.#lastSignIn
    if (!body.access_token) {
      await this.signOut()
      return undefined
    }
    // A server that doesn't rotate refresh tokens leaves them out of its response.
    return this.#store({ body: { ...body, refresh_token: body.refresh_token || refreshToken } })
  }

  async #store({ body, expiresAt }: Grant): Promise<StayLiveTokens> {
    const tokens = { body, expiresAt: expiresAt ?? Date.now() / 1000 + (body.expires_in ?? 0) }
    await setSecret(this.#config.secretKey, JSON.stringify(tokens))
    this.#cached = undefined
    return tokens
  }

  async #renewAndFetchUser(): Promise<StayLiveUserResult> {
    const generation = this.#generation
    let accessToken: string | undefined
    try {
      accessToken = (await this.renewTokens())?.body.access_token
    } catch (error) {
      console.warn('[staylive] Failed to renew StayLive token', error)
      return { user: this.#cached?.user ?? null }
    }
    const result = accessToken && (await this.#fetchUser(accessToken, true))
    if (result) return result
    if (generation !== this.#generation && (await this.#lastSignIn)) return { user: null }
    await this.signOut()
    return { user: null, signedOut: true }
  }

  /** Returns `undefined` when the platform refuses the token. */
  async #fetchUser(accessToken: string, renewed: boolean): Promise<StayLiveUserResult | undefined> {
    const generation = this.#generation
    const { status, user } = await lookUpUser(accessToken)
    if (status === 401) return undefined
    if (!user || generation !== this.#generation) return { user: this.#cached?.user ?? null }
    this.#cached = { user, fetchedAt: Date.now() }
    return { user, renewed }
  }
}
