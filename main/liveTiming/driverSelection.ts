/*
 * Holds the one selection of F1 drivers that windows share and passes each change on to the
 * subscribed ones. A change may come from a page or from the main process; both go through
 * `setF1DriverSelection`, which stores it before telling anyone.
 */
import {
  defaultF1DriverSelection,
  type F1DriverSelection,
  F1DriverSelectionChannel,
} from '../../shared/ipc/f1DriverSelection.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { sendToWindow } from '../ipc/events.ts'
import { PageRegistry } from '../ipc/PageRegistry.ts'
import { type Caller, handleRequest, requireCallerWindow } from '../ipc/requests.ts'

const NO_WINDOW = 'Calling browser window not found'

/**
 * Only the presence of an entry counts. It goes when the page reloads, so the new document has to
 * subscribe again.
 */
const subscribers = new PageRegistry<true>()
let current = defaultF1DriverSelection

export function getF1DriverSelection(): F1DriverSelection {
  return current
}

export function setF1DriverSelection(selection: F1DriverSelection): void {
  current = selection
  for (const [target] of subscribers.entries()) {
    sendToWindow(target, F1DriverSelectionChannel.PUBLISH, selection)
  }
}

export function registerF1DriverSelectionIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(F1DriverSelectionChannel.SET, (_, selection) => setF1DriverSelection(selection)),
    handleRequest(F1DriverSelectionChannel.SUBSCRIBE, handleSubscribe),
    handleRequest(F1DriverSelectionChannel.UNSUBSCRIBE, (caller) =>
      subscribers.delete(requireCallerWindow(caller, NO_WINDOW)),
    ),
  )
}

function handleSubscribe(caller: Caller): void {
  const target = requireCallerWindow(caller, NO_WINDOW)
  subscribers.set(target, true)
  // A new subscriber gets the present selection at once, since the next change may be long in
  // coming.
  sendToWindow(target, F1DriverSelectionChannel.PUBLISH, getF1DriverSelection())
}
