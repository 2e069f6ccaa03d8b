import { invariant } from '../../shared/invariant.ts'
import { mainWindowUrl, setMainWindowUrl } from '../mainWindowHolder.ts'
import { type LoopbackListener, listenOnLoopback } from './loopback.ts'

const FIRST_PORT = 10101

export interface LocalServer extends LoopbackListener {
  readonly mainWindowUrl: string
}

let started: Promise<LocalServer> | undefined

/** The server of the pages and the local interface. There is one for each run, and it is never stopped. */
export function startServer(): Promise<LocalServer> {
  started ??= listen()
  return started
}

export function getAPIBaseURL(): string {
  invariant(mainWindowUrl, 'The local server has not started yet')
  return new URL('/api/graphql', mainWindowUrl).href
}

async function listen(): Promise<LocalServer> {
  // Loaded only now: the web engine can't begin to start until the main script has been read.
  const { createRequestHandler, getMessageClasses } = await import('./requestHandler.ts')
  const handler = createRequestHandler()
  const listener = await listenOnLoopback(FIRST_PORT, handler, getMessageClasses(handler))
  console.info('Found free port:', listener.port)
  const address = `http://localhost:${listener.port}/main_window`
  setMainWindowUrl(address)
  return { ...listener, mainWindowUrl: address }
}
