import { encodePathSegment } from '../../shared/pathSegment.ts'
import { globalConfig } from '../config/store.ts'
import { mainWindowUrl } from '../mainWindowHolder.ts'
import { openInMainWindow } from '../navigation/mainWindow.ts'
import { handleOpenWindow } from '../navigation/openWindow.ts'
import { showError } from '../windows/messageBox.ts'
import { confirm } from './confirm.ts'

const MAX_SHOWN_CODE_LENGTH = 40

export function handleOpenSettings({ search }: URL): Promise<void> {
  return openInMainWindow(`/settings${search}`)
}

export function handleOpenTroubleshooting({ search }: URL): Promise<void> {
  return openInMainWindow(`/troubleshooting${search}`)
}

/** The page uploads a report as soon as it has a code, and any web page can open this link. */
export async function handleOpenDiscordTroubleshooting(
  { search }: URL,
  match: RegExpExecArray,
): Promise<void> {
  const code = decodeURIComponent(match.groups?.code ?? '')
  const segment = code && encodePathSegment(code)
  if (code && !(await confirmUpload(segment))) return
  await openInMainWindow(`/troubleshooting/discord/${segment}${search}`)
}

export function handleOpenWhitelisted({ pathname, search }: URL): void {
  openInOwnWindow(toRoute(pathname) + search)
}

/** The platform finds an item by its handle, so the player can take that as the id. */
export function handleOpenIndycarContent(_link: URL, { groups }: RegExpExecArray): void {
  const kind = groups?.path?.split('/')[1]?.toLowerCase()
  const handle = decodeURIComponent(groups?.handle ?? '').replace(/\/$/, '')
  if (!handle) throw new Error('The link names no IndyCar video')
  openInOwnWindow(`/indycar/${kind}/${encodePathSegment(handle)}`)
}

export function handleOpenLivetimingDeprecated(): void {
  showError(
    'Warning',
    'The URL you used is deprecated, please inform the developer to change the URL to /live-timing instead of /livetiming',
  )
  openInOwnWindow('/live-timing')
}

/** Opens a route in the kind of window that it has. Before the local server runs, nothing opens. */
export function openInOwnWindow(route: string): void {
  if (mainWindowUrl) handleOpenWindow(`${mainWindowUrl}#${route}`)?.focus()
}

/** Takes the code percent-encoded, so that a link can't put sentences of its own into the question. */
function confirmUpload(encodedCode: string): Promise<boolean> {
  return confirm({
    title: 'Send diagnostics',
    message: "Do you want to send diagnostics to Ravelton's support team?",
    detail: [
      `Diagnostics code: ${encodedCode.slice(0, MAX_SHOWN_CODE_LENGTH)}`,
      'The report describes your subscription, country, computer and settings. Only send it if this is the code of your own support ticket.',
    ].join('\n\n'),
    confirmLabel: 'Send diagnostics',
  })
}

/** Three kinds of link name their screens otherwise than the page application does. */
function toRoute(path: string): string {
  const firstSeries = encodePathSegment(globalConfig.fiaSeries[0] ?? 'f1')
  return path
    .replace(/^\/live-timing\/tire-chart$/i, '/live-timing/tyre-stints')
    .replace(/^\/fia\/documents\//i, `/fia/documents/${firstSeries}/`)
    .replace(/^\/play-src\//i, '/play/')
}
