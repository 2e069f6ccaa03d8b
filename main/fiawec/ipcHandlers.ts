/*
 * Ties the life of one ingest to the number of subscribers of the series and answers page requests
 * from its current model. Subscriber changes start or stop the ingest, and the request handlers
 * read the same variable at each call, so they answer with null or an empty list while nothing is
 * followed. The returned remover undoes the registrations and stops a running ingest.
 */
import { FIAWEC_SERIES } from '../../shared/fiawec/state.ts'
import { FIAWECLiveTimingChannel as Channel } from '../../shared/ipc/fiawecLiveTiming.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest } from '../ipc/requests.ts'
import {
  getUniversalLiveTimingSubscriberCount,
  onUniversalLiveTimingSubscribersChanged,
} from '../liveTiming/universalStore.ts'
import { Ingest } from './Ingest.ts'

/** Runs the FIA WEC ingest for as long as a window follows the series. */
export function registerFIAWECLiveTimingIPCHandlers(): Remover {
  let ingest: Ingest | undefined

  function startIngest(): void {
    // Further subscribers share the running ingest.
    if (ingest) return
    console.info('[fiawec-lt] first subscriber — starting ingest')
    ingest = new Ingest()
  }

  function endIngest(): void {
    if (!ingest) return
    console.info('[fiawec-lt] last subscriber left — stopping ingest')
    ingest.stop()
    // A stopped ingest can't be resumed, so the next subscriber gets a new one.
    ingest = undefined
  }

  // The listener below hears only of changes, so windows that subscribed earlier are counted here.
  if (getUniversalLiveTimingSubscriberCount(FIAWEC_SERIES) > 0) startIngest()
  return joinRemovers(
    onUniversalLiveTimingSubscribersChanged((series, count) => {
      if (series !== FIAWEC_SERIES) return
      if (count > 0) startIngest()
      else endIngest()
    }),
    endIngest,
    handleRequest(Channel.GET_TRACK_MAP, () => {
      const model = ingest?.model
      if (!model?.trackProjector?.hasPoints) return null
      return model.trackProjector.buildGeoJSON(model.sessionTrackMarks)
    }),
    handleRequest(
      Channel.GET_LAP_TIME_SERIES,
      (_caller, heldRevisions) => ingest?.model?.getLapTimeSeries(heldRevisions) ?? [],
    ),
  )
}
