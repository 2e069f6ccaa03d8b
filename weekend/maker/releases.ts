/*
 * Plays the release server: it lists releases, names the latest on a channel and tells a client
 * whether an update is due. Three published releases are made up from the version in package.json,
 * and offerRelease can put one more in front of them. The order of the list decides which is
 * latest, not a comparison of versions.
 */
import type { Request, Router } from 'express'
import semver from 'semver'
import manifest from '../../package.json' with { type: 'json' }
import { requireFields } from '../frame/checks.ts'
import { Refusal } from '../frame/listen.ts'
import { DAY_MS } from '../session/calendar.ts'

interface Offer {
  readonly version: string
  /** Markdown. */
  readonly notes?: string
  /** "stable" unless given. */
  readonly channel?: 'stable' | 'beta'
}

interface Release {
  readonly version: string
  readonly published_at: string
  readonly release_notes: string
  readonly channel: string
}

/** The newest first; between them they use everything that release notes may hold. */
const NOTES = [
  `**Watching**

- Save your windows as a setup and open them again for the next session.
- Sync to any player, and every other stream comes into step with it.

**Fixed**

- Live timing carries on by itself after the connection was lost.`,
  `- Replay live timing follows the player that you sync to.
- Press <kbd>Shift</kbd> + <kbd>T</kbd> to check your account, clock and playback.`,
  '- On-board cameras show speed, gear and throttle. [Read more](https://ravelton.example/changelog)',
]

/** The running version is the latest release until a newer one is offered. */
export function serveReleases(routes: Router, websiteOrigin: string) {
  // With 2.3.1 in the manifest this gives 2.3.1, 2.2.0 and 2.1.0, published 6, 34 and 62 days ago.
  // The minor number stops at 0, because a negative one would be no valid version.
  const published = NOTES.map((notes, age) => {
    const earlier = `${semver.major(manifest.version)}.${Math.max(0, semver.minor(manifest.version) - age)}.0`
    return toRelease({ version: age === 0 ? manifest.version : earlier, notes }, 6 + 28 * age)
  })
  let offered: Release[] = []

  function getReleases(channel: unknown): Release[] {
    // Stable releases are for everyone; beta ones show only when that channel is asked for.
    return [...offered, ...published].filter(
      (one) => one.channel === 'stable' || channel === 'beta',
    )
  }

  function getLatest({ query }: Request): Release | undefined {
    requireFields(query, { channel: /^(stable|beta)$/ })
    return getReleases(query.channel)[0]
  }

  routes.get('/api/v1/releases', (request, response) => {
    response.json(getReleases(request.query.channel))
  })

  routes.get('/api/v1/releases/latest', (request, response) => response.json(getLatest(request)))

  routes.get('/api/v1/releases/update/:platform/:version', (request, response) => {
    requireFields(request.params, { platform: /^(darwin_\w+|linux|win32(_\w+)?)$/ })
    const { version } = request.params
    // Checked first because semver.lte throws on text that is no version.
    if (!semver.valid(version)) throw new Refusal(400, { error: `"${version}" is no version` })

    const latest = getLatest(request)
    // An equal or higher version at the client means no update: 204 without a body.
    if (!latest || semver.lte(latest.version, version)) return response.status(204).end()
    return response.json({
      name: latest.version,
      notes: latest.release_notes,
      pub_date: latest.published_at,
      url: `${websiteOrigin}/download`,
    })
  })

  return {
    /** Publishes a release; without one, withdraws it. */
    offerRelease(offer?: Offer) {
      // Replaces the former offer, so there is at most one at a time.
      offered = offer ? [toRelease(offer, 0)] : []
    },
  }
}

function toRelease({ version, notes, channel = 'stable' }: Offer, ageDays: number): Release {
  return {
    version,
    published_at: new Date(Date.now() - ageDays * DAY_MS).toISOString(),
    release_notes: notes ?? '- Many small improvements.',
    channel,
  }
}
