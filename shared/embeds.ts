export type EmbedSite = 'twitch' | 'youtube'

export interface Embed {
  readonly site: EmbedSite
  /** The channel's name or the video's id. */
  readonly id: string
}

/** Returns `undefined` for every route but "/twitch/:handle" and "/youtube/:videoId". */
export function readEmbedRoute(route: string): Embed | undefined {
  const [, site, id] = /^\/(twitch|youtube)\/([^/?]+)\/?(?:\?|$)/i.exec(route) ?? []
  if (!site || !id) return undefined
  return { site: site.toLowerCase() as EmbedSite, id: decode(id) }
}

export function getEmbedRoute({ site, id }: Embed): string {
  return `/${site}/${encodeURIComponent(id)}`
}

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    // A stray percent sign is part of the id.
    return segment
  }
}
