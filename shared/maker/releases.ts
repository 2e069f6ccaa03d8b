import { isRecord } from '../records.ts'

export interface Release {
  readonly version: string
  readonly publishedAt: string
  /** Markdown, like the notes of an offered release. */
  readonly notes: string
}

/** A release that is newer than the installed one. */
export interface OfferedRelease {
  /** The release's version. */
  readonly name?: string
  readonly notes?: string
}

export const RELEASES_PATH = '/api/v1/releases'

export function getLatestReleasePath(channel: string): string {
  return `${RELEASES_PATH}/latest?${new URLSearchParams({ channel })}`
}

/** The service answers with status 204 while there is no newer release. */
export function getUpdatePath(platformKey: string, version: string, channel: string): string {
  return `${RELEASES_PATH}/update/${platformKey}/${version}?${new URLSearchParams({ channel })}`
}

export function readReleases(body: unknown): Release[] {
  return (Array.isArray(body) ? body.filter(isRecord) : []).map((release) => ({
    version: String(release.version),
    publishedAt: String(release.published_at ?? ''),
    notes: String(release.release_notes ?? ''),
  }))
}

export function readLatestVersion(body: unknown): string | undefined {
  return isRecord(body) ? readText(body.version) : undefined
}

export function readOfferedRelease(body: unknown): OfferedRelease | undefined {
  return isRecord(body) ? { name: readText(body.name), notes: readText(body.notes) } : undefined
}

function readText(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined
}
