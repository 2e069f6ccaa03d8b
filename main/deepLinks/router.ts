import { mainWindow, mainWindowUrl } from '../mainWindowHolder.ts'
import { createMainWindow } from '../navigation/mainWindow.ts'
import { isDeepLink } from '../system/schemes.ts'
import { DEEP_LINK_ROUTES } from './routes.ts'

/** Follows the first link among a start's arguments, if there is one. */
export function handleDeepLink(args: readonly string[]): void {
  const link = args.find(isDeepLink)
  if (link) void routeDeepLink(link)
}

/** Hands a link to the first route that matches it. Never fails. */
export async function routeDeepLink(text: string): Promise<void> {
  const link = URL.parse(text)
  // Neither the text nor a query is logged: they can hold sign-ins.
  if (!link) return console.error('[deep-link] a link could not be parsed')
  const name = describe(link)
  console.info('handleOpenURL', name)

  const route = DEEP_LINK_ROUTES.find(
    ({ host, match }) => host === link.host && match.test(link.pathname),
  )
  const match = route?.match.exec(link.pathname)
  if (!route || !match) return console.warn('No route found for', name)

  try {
    if (!mainWindowUrl) {
      // macOS delivers the link that started the application before any other window can open.
      await createMainWindow()
      // A retired version quits instead.
      if (!mainWindow) return
    }
    await route.handler(link, match)
  } catch (error) {
    console.error('[deep-link] could not follow', name, error)
  }
}

/** The rest of the path is a watch party's keys, or the address of a stream with its token. */
function describe({ host, pathname }: URL): string {
  const isSecret = host.toLowerCase() === 'watch-party' || /^\/play(?:-src)?\//i.test(pathname)
  return host + (isSecret ? pathname.split('/', 2).join('/') : pathname)
}
