/*
 * Binds the shared series player to an account and a fetch function for each kind of page. The
 * functions are module-level imports on purpose of identity: `usePlatformItem` puts them in its
 * cache key, where an inline function would differ on each render.
 */
import { fetchLivestream, fetchVideo } from '../../components/video-platform/client.ts'
import { CarHeader } from './CarHeader.tsx'
import { SeriesPlayer } from './SeriesPlayer.tsx'

export function IndycarVODPlayer() {
  return <SeriesPlayer account="indycar" fetchItem={fetchVideo} />
}

export function IndycarLivePlayer() {
  return <SeriesPlayer account="indycar" fetchItem={fetchLivestream} isLive />
}

export function FIAWECPlusVODPlayer() {
  return <SeriesPlayer account="fiawecPlusAuth" fetchItem={fetchVideo} />
}

export function FIAWECPlusLivePlayer() {
  return (
    <SeriesPlayer account="fiawecPlusAuth" fetchItem={fetchLivestream} isLive Header={CarHeader} />
  )
}
