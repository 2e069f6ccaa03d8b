import { app } from 'electron'
import type { Config } from '../../shared/config/config.ts'
import { buildUpdateCheckHeaders } from '../../shared/installId.ts'
import { getUpdatePath } from '../../shared/maker/releases.ts'
import { getIdentityHeaders } from '../network/identity.ts'

const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '[::1]']

/** Unlike the maker's other paths, the feed names the processor on Windows too. */
export function getFeedPlatformKey(): string {
  const { platform, arch } = process
  return platform === 'darwin' || platform === 'win32' ? `${platform}_${arch}` : platform
}

/** Throws when `f1rvAPIEndpoint` is no address, or one that can't be trusted with a program. */
export function getUpdateFeed(config: Config): Electron.FeedURLOptions {
  const appVersion = app.getVersion()
  const path = getUpdatePath(getFeedPlatformKey(), appVersion, config.updateChannel)
  const url = new URL(path, config.f1rvAPIEndpoint)

  const isLocalTrial = !app.isPackaged && LOOPBACK_HOSTS.includes(url.hostname)
  if (url.protocol !== 'https:' && !isLocalTrial) {
    throw new Error(`Updates come only over https, so not from ${url.origin}`)
  }
  const { installId, analyticsConsent } = config
  return {
    url: url.href,
    headers: {
      ...getIdentityHeaders(),
      ...buildUpdateCheckHeaders({ installId, analyticsConsent, appVersion }),
    },
  }
}
