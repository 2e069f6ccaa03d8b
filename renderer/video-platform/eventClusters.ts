import type { PlatformChannel } from '../components/video-platform/client.ts'

export const EVENT_SERIES = ['FIA WEC', 'ALMS', 'ELMS', 'MLMC'] as const

/** One event of FIA WEC+: its main channel with those of its onboards and additional content. */
export interface EventCluster {
  readonly primary: PlatformChannel
  readonly channels: readonly PlatformChannel[]
  readonly series: (typeof EVENT_SERIES)[number]
}

const SIDE_CHANNEL_SUFFIX = /\s*-\s*(?:onboards|additional\s*content)\s*$/i

/** The platform's events, by series and then by name. Channels whose names normalise alike are one event. */
export function clusterChannels(channels: readonly PlatformChannel[]): EventCluster[] {
  const seriesIndex = ({ series }: EventCluster) => EVENT_SERIES.indexOf(series)
  return [...Map.groupBy(channels, ({ name }) => normaliseEventName(name)).values()]
    .map(toCluster)
    .sort((a, b) => seriesIndex(a) - seriesIndex(b) || a.primary.name.localeCompare(b.primary.name))
}

export function normaliseEventName(name: string): string {
  return name
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(SIDE_CHANNEL_SUFFIX, '')
    .replace(/[\s-]+/g, ' ')
    .trim()
}

function toCluster(channels: readonly PlatformChannel[]): EventCluster {
  const primary =
    channels.find(({ name }) => !SIDE_CHANNEL_SUFFIX.test(name)) ??
    channels.reduce((shortest, one) => (one.name.length < shortest.name.length ? one : shortest))
  const series = EVENT_SERIES.find((prefix) => primary.name.startsWith(prefix)) ?? 'FIA WEC'
  return { primary, channels, series }
}
