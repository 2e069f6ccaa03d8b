/*
 * Keeps feed manifests in the main process's memory and lets windows read, list, store and clear
 * them over IPC. The functions share one map, whose keys are built in a single place so that
 * reading and storing agree. No timer clears expired entries: they go when they are next asked
 * for, or when all are listed.
 */
import type { TMEManifest } from '../../shared/f1tv/playbackModel.ts'
import { TMEManifestCacheChannel } from '../../shared/ipc/tmeManifestCache.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest } from '../ipc/requests.ts'

const LIFETIME_MS = 24 * 60 * 60 * 1000

const entries = new Map<string, { readonly manifest: TMEManifest; readonly expiresAt: number }>()

/** The feed manifests that all windows share, each for a day. */
export const tmeManifestCache = { getCache, getAll, setCache, reset }

/**
 * The calling window is ignored, so one window reads and clears what another has stored. Removing
 * the handlers leaves the entries in place.
 */
export function registerTMEManifestCacheIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(TMEManifestCacheChannel.GET, (_caller, ...args) => getCache(...args)),
    handleRequest(TMEManifestCacheChannel.GET_ALL, getAll),
    handleRequest(TMEManifestCacheChannel.SET, (_caller, ...args) => setCache(...args)),
    handleRequest(TMEManifestCacheChannel.RESET, reset),
  )
}

function getCache(
  contentId: string,
  streamType: string,
  videoType?: string,
): TMEManifest | undefined {
  const key = toKey(contentId, streamType, videoType)
  const entry = entries.get(key)
  // Serves a miss and a live entry alike: without an entry the optional chaining gives undefined.
  if (!entry || entry.expiresAt > Date.now()) return entry?.manifest
  entries.delete(key)
  console.info(`[tme-cache] Cache entry for ${key} has expired and has been removed`)
  return undefined
}

function getAll(): Record<string, TMEManifest> {
  // A Map allows the current key to be deleted during iteration, so one pass is enough.
  for (const [key, { expiresAt }] of entries) {
    if (expiresAt <= Date.now()) entries.delete(key)
  }
  return Object.fromEntries([...entries].map(([key, { manifest }]) => [key, manifest]))
}

function setCache(
  contentId: string,
  streamType: string,
  manifest: TMEManifest,
  videoType?: string,
): void {
  console.info(
    `[tme-cache] Setting cache for contentId=${contentId}, streamType=${streamType}, videoType=${videoType}`,
  )
  // Storing under an existing key replaces the manifest and starts its day anew. Reading doesn't
  // prolong it.
  const expiresAt = Date.now() + LIFETIME_MS
  entries.set(toKey(contentId, streamType, videoType), { manifest, expiresAt })
}

function reset(): void {
  entries.clear()
}

/**
 * '1000', 'DASH' and 'meetingSession' give '1000:DASH:meetingSession'; without a video type the
 * key is '1000:DASH', a separate entry.
 */
function toKey(contentId: string, streamType: string, videoType: string | undefined): string {
  return videoType ? `${contentId}:${streamType}:${videoType}` : `${contentId}:${streamType}`
}
