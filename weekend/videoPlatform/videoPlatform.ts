/*
 * Serves the JSON API that the video sites share, on top of the OAuth server that it starts first.
 * A client can look up a site's client id and channels by domain, page through the items of some
 * channels, and then ask for one item by its handle. The lookup and the lists are open, while the
 * user and a single item need an access token. The token's domain also limits which items can be
 * opened.
 */
import { requireFields, requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { servePosters } from '../frame/poster.ts'
import { type Calendar, DAY_MS } from '../session/calendar.ts'
import { getStreamAddress, type OrderStream } from '../video/otherSeries.ts'
import { clientOf, startOAuth } from './oauth.ts'
import { dateOf, handleOf, ITEMS, type Item, SITES } from './sites.ts'

const succeed = (message: object) => ({ success: true, message })
/**
 * Makes the refusal without throwing it, so callers write `throw notFound()` and TypeScript sees
 * that the code after it isn't reached.
 */
const notFound = () => new Refusal(404, { success: false, message: 'Not found' })
/**
 * The first site that lists the item's channel, or undefined if there is none.
 */
const siteOf = ({ channelid }: Item) =>
  SITES.find(({ channels }) => channels.some(({ id }) => id === channelid))

/** The video platform behind IndyCar's and FIA WEC+'s sites: its users, lists and items. */
export async function startVideoPlatform(
  frame: Frame,
  calendar: Calendar,
  orderStream: OrderStream,
) {
  const oauth = await startOAuth(frame)
  const { origin, routes } = await frame.listen('videoPlatform', { cors: true })
  const poster = servePosters(origin, routes)

  // Shared by the lists and the single item. The id comes from the position in `ITEMS`, 90000 for
  // the first, so inserting or moving items changes ids. The poster shows what follows the last ":
  // ", such as "Practice 1" for "Prairie 250: Practice 1". An undefined duration is left out of
  // the JSON.
  const describe = (item: Item) => ({
    id: 90_000 + ITEMS.indexOf(item),
    name: item.name,
    seo_string: handleOf(item),
    channelid: item.channelid,
    thumbnail: poster(item.name.split(': ').at(-1) ?? '', siteOf(item)?.colour ?? ''),
    duration: item.duration,
    [item.kind === 'videos' ? 'created_at' : 'start']: dateOf(item, calendar),
  })

  routes.get('/platforms/by-domain/:domain', ({ params }, response) => {
    const site = SITES.find(({ domain }) => domain === params.domain)
    if (!site) throw notFound()
    response.json(succeed({ platform: clientOf(site), channels: site.channels }))
  })

  routes.get('/user', (request, response) => {
    // The same for every account, whatever its login. It ends 200 days after the running session's
    // start, so it is current for that session.
    const subscription = {
      name: 'Season pass',
      status: 'active',
      billing_interval: 'year',
      current_period_end: new Date(calendar.running.startTs + 200 * DAY_MS).toISOString(),
    }
    response.json(
      succeed({ email: oauth.requireUser(request).login, subscriptions: [subscription] }),
    )
  })

  // Has to be registered before "/:kind/:handle", which would otherwise take "feed" for a handle
  // and ask for a token.
  routes.get('/:kind/feed', (request, response) => {
    requireHeaders(request, { 'x-staylive-channels': /^\d+(,\d+)*$/ })
    requireFields(request.query, { limit: /^\d+$/, page: /^[1-9]\d*$/ })
    const channelIds = request.get('x-staylive-channels')?.split(',').map(Number)
    // Pages count from 1: a limit of 2 and page 2 give `slice(2, 4)`, the third and fourth items.
    // A page past the end is an empty list.
    const [limit, page] = [Number(request.query.limit), Number(request.query.page)]
    const items = ITEMS.filter(
      ({ kind, channelid }) => kind === request.params.kind && channelIds?.includes(channelid),
    )
    response.json(succeed(items.slice((page - 1) * limit, page * limit).map(describe)))
  })

  routes.get('/:kind/:handle', (request, response) => {
    const { domain } = oauth.requireUser(request)
    const { kind, handle } = request.params
    const item = ITEMS.find((one) => one.kind === kind && handleOf(one) === handle)
    // An item of the other site gets the same answer as one that doesn't exist.
    if (!item || siteOf(item)?.domain !== domain) throw notFound()
    // An item that starts at or after the running session's start has no stream yet.
    // `playback_url` is then undefined and so missing from the JSON.
    const isPlayable = !item.isGeoRestricted && item.afterMs < 0
    response.json(
      succeed({
        ...describe(item),
        geo_restricted: { allowed: !item.isGeoRestricted, currentCountry: 'NL' },
        playback_url: isPlayable
          ? getStreamAddress(orderStream, kind === 'livestreams', item.feed)
          : undefined,
      }),
    )
  })

  return {
    services: { ...oauth.services, stayLiveAPI: origin },
    calls: { setVideoPlatformTokenLifetime: oauth.setLifetime },
  }
}
