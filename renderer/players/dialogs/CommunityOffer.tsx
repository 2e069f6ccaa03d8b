import { ExternalLink } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'

/** The end of the sentence with which every error dialog offers help. */
export function CommunityOffer() {
  return (
    <>
      you can <ExternalLink href={shortLink('/discord')}>join our Discord community</ExternalLink>{' '}
      and we'll try to help you out.
    </>
  )
}
