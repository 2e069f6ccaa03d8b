// The whole script of an embed's window. It shares its page with another site's script, so it has
// no bridge and knows no address but that script's. `main/server/embedServer.ts` serves it.
import { type EmbedSite, readEmbedRoute } from '../../shared/embeds.ts'

interface YouTubePlayer {
  playVideo(): void
  loadVideoById(videoId: string): void
}

declare const Twitch: {
  Embed: new (elementId: string, options: object) => { setChannel(channel: string): void }
}
declare const YT: { Player: new (elementId: string, options: object) => YouTubePlayer }

const FULL_SIZE = { width: '100%', height: '100%' }

const { site, script: scriptAddress = '' } = document.body.dataset
if (site === 'twitch') TwitchShowPage()
else YouTubeShowPage()

function TwitchShowPage(): void {
  loadScript('twitch').addEventListener('load', () => {
    const embed = new Twitch.Embed('twitch-embed', { ...FULL_SIZE, channel: readId() })
    addEventListener('hashchange', () => embed.setChannel(readId()))
  })
}

function YouTubeShowPage(): void {
  function onYouTubeIframeAPIReady(): void {
    const player = new YT.Player('youtube-embed', {
      ...FULL_SIZE,
      videoId: readId(),
      playerVars: { playsinline: 1 },
      events: { onReady: ({ target }: { target: YouTubePlayer }) => target.playVideo() },
    })
    addEventListener('hashchange', () => player.loadVideoById(readId()))
  }
  Object.assign(window, { onYouTubeIframeAPIReady })
  loadScript('youtube')
}

function loadScript(name: EmbedSite): HTMLScriptElement {
  const script = document.createElement('script')
  Object.assign(script, { id: `${name}-js`, async: true, src: scriptAddress })
  return document.head.appendChild(script)
}

/** The channel or the video that the route names. */
function readId(): string {
  return readEmbedRoute(location.hash.slice(1))?.id ?? ''
}
