/*
 * Lists IndyCar's livestreams and past videos for a fixed set of channels. As the channels are
 * known beforehand, both feeds are requested at once and refreshed independently. The page frame
 * waits for both and reports a failure of either, and the gate inside it shows the cards only to a
 * signed-in user.
 */
import { INDYCAR_SERVICE_NAME } from '../components/accounts/accountDescriptors.ts'
import {
  fetchLivestreamsFeed,
  fetchVideosFeed,
  INDYCAR_CHANNEL_IDS,
} from '../components/video-platform/client.ts'
import { TokenKey } from '../main_window/kit/accountTokens.ts'
import { CardSection, LivestreamCard, VideoCard } from './cards.tsx'
import { useListing } from './useListing.ts'
import { SignInGate, VideoIndexPage } from './VideoIndexPage.tsx'

export function IndycarIndexPage() {
  const videos = useListing('/indycar/videos', () => fetchVideosFeed(INDYCAR_CHANNEL_IDS))
  const livestreams = useListing('/indycar/livestreams', () =>
    fetchLivestreamsFeed(INDYCAR_CHANNEL_IDS),
  )
  // A feed can arrive and still not be a success. Its section is then left out, heading included,
  // while the other one still shows.
  return (
    <VideoIndexPage title="IndyCar" listings={{ videos, livestreams }}>
      <SignInGate
        tokenKey={TokenKey.INDYCAR}
        description={`You are not logged in to IndyCar. Please log in to ${INDYCAR_SERVICE_NAME} to view any content.`}
      >
        {livestreams.data?.success && (
          <CardSection title="Upcoming livestreams">
            {livestreams.data.message.map((item) => (
              <LivestreamCard key={item.id} item={item} routePrefix="/indycar" />
            ))}
          </CardSection>
        )}
        {videos.data?.success && (
          <CardSection title="Past streams">
            {videos.data.message.map((item) => (
              <VideoCard key={item.id} item={item} routePrefix="/indycar" />
            ))}
          </CardSection>
        )}
      </SignInGate>
    </VideoIndexPage>
  )
}
