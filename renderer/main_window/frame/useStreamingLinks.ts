import { useEffect, useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { DeadlineError } from '../../../shared/deadline.ts'
import { type ContentLink, getPageRoute, getWatchLink } from '../../components/content/links.ts'
import { fetchVideoAsset, getVideoRoute } from '../../components/f1-videos/client.ts'
import { getContentDetails, getPageContent } from '../../components/f1tv/contentClient.ts'
import { useNotifications } from '../kit/notifications.tsx'
import { openInNewWindow } from '../kit/openInNewWindow.ts'
import { useConfig } from '../kit/useConfig.tsx'

/** Follows pasted links of the streaming service and the sport's website, once the service has confirmed them. */
export function useStreamingLinks(onFound: () => void) {
  const navigate = useNavigate()
  const { enqueue } = useNotifications()
  const { config } = useConfig()
  const format = config.f1tvFormat
  const { isWaiting, waitFor } = useLatestLookUp()

  async function follow(lookUp: Promise<ContentLink | undefined>, notFound: string): Promise<void> {
    if (!(await waitFor(lookUp))) return
    let destination: ContentLink | undefined
    try {
      destination = await lookUp
    } catch (error) {
      console.warn("[search] couldn't follow the link:", error)
      // Without an answer of the service, nothing is known about the link.
      if (error instanceof TypeError || error instanceof DeadlineError) return
    }
    if (!destination) return void enqueue(notFound, { variant: 'error' })

    onFound()
    if (destination.target) openInNewWindow(destination.to)
    else await navigate(destination.to)
  }

  return {
    isWaiting,
    openVideo: (contentId: string) =>
      follow(
        getContentDetails({ contentId, format }).then(
          ({ contentDetails }) => contentDetails && getWatchLink(contentDetails, config),
        ),
        'Failed to load video from URL',
      ),
    openWebsiteVideo: (videoId: string) =>
      follow(
        fetchVideoAsset({ videoId }).then(() => ({ to: getVideoRoute(videoId) })),
        'Failed to load video from URL',
      ),
    openPage: (pageId: string) =>
      follow(
        getPageContent({ pageId, format }).then(() => ({ to: getPageRoute(pageId) })),
        'Failed to load page from URL',
      ),
  }
}

/** An answer can take 20 s, and mustn't take a user away who has pasted again or gone elsewhere. */
function useLatestLookUp() {
  const location = useLocation()
  const latest = useRef<Promise<unknown>>(undefined)
  const [isWaiting, setIsWaiting] = useState(false)

  useEffect(
    () => () => {
      latest.current = undefined
      setIsWaiting(false)
    },
    [location],
  )

  /** Whether the look-up is still wanted once it has settled. */
  async function waitFor(lookUp: Promise<unknown>): Promise<boolean> {
    latest.current = lookUp
    setIsWaiting(true)
    await Promise.allSettled([lookUp])
    if (latest.current !== lookUp) return false
    setIsWaiting(false)
    return true
  }

  return { isWaiting, waitFor }
}
