import { resolve } from 'node:path'
import { app } from 'electron'
import { DeepLinkChannel } from '../../shared/ipc/deepLink.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { START_COMMAND_VARIABLE } from '../../shared/services.ts'
import { onDeliveredSignIn } from '../auth/f1tv/deliveredSignIn.ts'
import { handleRequest } from '../ipc/requests.ts'
import { DEEP_LINK_SCHEMES } from '../system/schemes.ts'
import { routeDeepLink } from './router.ts'
import { showDeliveredSignIn } from './signInLinks.ts'

/** Makes the system hand us the links of our schemes, and follows them however they arrive. */
export function registerDeepLink(): Remover {
  return joinRemovers(
    ...DEEP_LINK_SCHEMES.map(claimScheme),
    listenToSystem(),
    onDeliveredSignIn(() => void showDeliveredSignIn()),
    handleRequest(DeepLinkChannel.OPEN_URL, (_caller, link) => void routeDeepLink(link)),
  )
}

type Command = [path?: string, args?: string[]]

function claimScheme(scheme: string): Remover {
  const script = process.argv[1]
  if (process.defaultApp && !script) return () => {}
  const command: Command = process.defaultApp && script ? getUnpackagedCommand(script) : []
  try {
    app.setAsDefaultProtocolClient(scheme, ...command)
  } catch (error) {
    console.error('Failed to register f1rv protocol:', error)
  }
  return () => void app.removeAsDefaultProtocolClient(scheme, ...command)
}

/**
 * Unpackaged, the executable is only the shell, and has to be told which application to run. After
 * `npm start` a link runs that script again, since the application needs the services that it starts.
 */
function getUnpackagedCommand(script: string): Command {
  const startCommand = process.env[START_COMMAND_VARIABLE]
  if (!startCommand) return [process.execPath, [resolve(script)]]
  const [path, ...args]: string[] = JSON.parse(startCommand)
  return [path, args]
}

/** Only macOS sends links this way; on Windows and Linux they arrive as the arguments of a second start. */
function listenToSystem(): Remover {
  const onOpenUrl = (event: Electron.Event, link: string) => {
    event.preventDefault()
    void routeDeepLink(link)
  }
  app.on('open-url', onOpenUrl)
  return () => void app.removeListener('open-url', onOpenUrl)
}
