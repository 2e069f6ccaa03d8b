import type { Frame } from './frame/frame.ts'
import { noticePage } from './frame/webPage.ts'

/** Both scripts draw a frame whose page says what the site's player would be playing. */
const CREATE_FRAME = `
const origin = new URL(document.currentScript.src).origin
function createFrame(site, { width, height }) {
  const frame = Object.assign(document.createElement('iframe'), { width, height, title: site })
  return { frame, show: (id) => { frame.src = origin + '/player/' + site + '/' + encodeURIComponent(id) } }
}`

const TWITCH_SCRIPT = `{${CREATE_FRAME}
window.Twitch = { Embed: function (elementId, options) {
  const { frame, show } = createFrame('Twitch', options)
  document.getElementById(elementId).append(frame)
  this.setChannel = show
  show(options.channel)
} }
}`

// This player takes its element's place, and shows nothing until it is told to play.
const YOUTUBE_SCRIPT = `{${CREATE_FRAME}
window.YT = { Player: function (elementId, options) {
  const { frame, show } = createFrame('YouTube', options)
  document.getElementById(elementId).replaceWith(Object.assign(frame, { id: elementId }))
  this.playVideo = () => show(options.videoId)
  this.loadVideoById = show
  setTimeout(() => options.events.onReady({ target: this }))
} }
onYouTubeIframeAPIReady()
}`

/** The embed scripts of the two video sites, and the site on which Twitch's pop-ups open. */
export async function startEmbeds(frame: Frame) {
  const { origin, routes } = await frame.listen('embeds')
  routes.get('/twitch.js', (_request, response) => response.type('js').send(TWITCH_SCRIPT))
  routes.get('/youtube.js', (_request, response) => response.type('js').send(YOUTUBE_SCRIPT))
  routes.get('/player/:site/:id', ({ params }, response) => {
    const [site = '', id] = [params.site, params.id].map((text) => text.replace(/[<>&]/g, ''))
    response.send(noticePage(site, `Online, this window plays "${id}".`))
  })

  const twitch = await frame.listen('twitchWebsite')
  twitch.routes.get('/{*path}', (_request, response) => {
    response.send(noticePage('Twitch', 'Online, this window signs you in to the chat.'))
  })

  return {
    twitchEmbedScript: `${origin}/twitch.js`,
    youtubeEmbedScript: `${origin}/youtube.js`,
    twitchWebsite: twitch.origin,
  }
}
