/*
 * Lists the IndyCar onboard streams that are live now, without asking for a sign-in. Each card
 * opens the player with the stream's address, encoded whole so that its slashes and query stay
 * within one path segment.
 */
import { fetchLiveVideos } from '../indycar/mobileCDN.ts'
import { CardSection, LIVE_BADGE, MediaCard } from './cards.tsx'
import { useListing } from './useListing.ts'
import { VideoIndexPage } from './VideoIndexPage.tsx'

export function IndycarOnboardsPage() {
  const liveVideos = useListing('/indycar/onboards', fetchLiveVideos)
  return (
    <VideoIndexPage title="IndyCar Onboards" listings={{ liveVideos }}>
      <CardSection title="Available onboards">
        {liveVideos.data?.map(({ id, title, thumbnailUrl, mediaUrl }) => (
          <MediaCard
            key={id}
            title={title}
            picture={thumbnailUrl}
            route={`/play/${encodeURIComponent(mediaUrl)}`}
            badge={LIVE_BADGE}
          />
        ))}
      </CardSection>
    </VideoIndexPage>
  )
}
