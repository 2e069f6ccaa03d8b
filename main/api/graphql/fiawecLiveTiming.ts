/*
 * Adds the FIA WEC state to the schema. The one resolver asks the universal store for that series,
 * and graphql reads the three fields from the result by name.
 */
import { FIAWEC_SERIES } from '../../../shared/fiawec/state.ts'
import { getUniversalLiveTiming } from '../../liveTiming/universalStore.ts'

export const typeDefs = /* GraphQL */ `
  "The FIA WEC session that live timing shows"
  type FIAWECLiveTimingState {
    "The cars with their positions, times and gaps"
    positions: JSONObject
    "The session: its names, flag and clock"
    session: JSONObject
    "Messages of race control"
    raceControl: JSONObject
  }

  extend type Query {
    "The FIA WEC live-timing state; null while no live timing is running"
    fiawecLiveTimingState: FIAWECLiveTimingState
  }
`

/**
 * The lookup runs on each query, so callers get the state of that moment.
 */
export const resolvers = {
  Query: { fiawecLiveTimingState: () => getUniversalLiveTiming(FIAWEC_SERIES) },
}
