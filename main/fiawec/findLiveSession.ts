/*
 * Walks the live schedule from the most to the least watched session and returns the first one
 * whose bootstrap names the wanted series. Series ids learnt on the way are kept for the life of
 * the process, so later searches skip sessions of other series without a request. The bootstrap is
 * returned along with the id, which spares the caller a second fetch.
 */
import type { ProviderId } from '../../shared/fiawec/state.ts'
import { isUsableId } from '../../shared/pathSegment.ts'
import { globalConfig } from '../config/store.ts'
import { fetchBootstrap, fetchScheduleLive } from './providerClient.ts'
import type { GriiipBootstrap } from './providerRecords.ts'

export interface LiveSession {
  readonly sid: ProviderId
  readonly bootstrap: GriiipBootstrap
}

const FIAWEC_DEFAULT_SERIES_ID = 10

/** The schedule doesn't name a session's series, and a bootstrap is too large to fetch twice for it. */
const seriesBySession = new Map<ProviderId, number>()

/** Returns the wanted series' live session that has the most viewers. */
export async function findLiveSession(signal: AbortSignal): Promise<LiveSession | undefined> {
  const setting = Number(globalConfig.fiawecSeriesId)
  // An unset, empty, non-numeric or negative setting falls back to the default.
  const wanted = Number.isFinite(setting) && setting > 0 ? setting : FIAWEC_DEFAULT_SERIES_ID
  const schedule = (await fetchScheduleLive()).toSorted(
    (a, b) => (b.currentViewersCount ?? 0) - (a.currentViewersCount ?? 0),
  )

  for (const { sid } of schedule) {
    if (signal.aborted) break
    // A session whose series isn't known yet counts as wanted, so that its bootstrap gets fetched.
    if (!isUsableId(sid) || (seriesBySession.get(sid) ?? wanted) !== wanted) continue
    try {
      const bootstrap = await fetchBootstrap(sid)
      const seriesId = bootstrap.sessionInfo?.seriesId
      // Nothing is remembered here, so the next search asks for this session again.
      if (seriesId === undefined || seriesId === null) continue
      seriesBySession.set(sid, Number(seriesId))
      if (Number(seriesId) === wanted) return { sid, bootstrap }
    } catch (error) {
      console.warn('[fiawec-lt] bootstrap failed for sid', sid, error)
    }
  }
  return undefined
}
