import { app } from 'electron'
import { sleep } from '../../shared/deadline.ts'
import { isDeepEqual } from '../../shared/records.ts'
import { consumeOwnRelaunchMark } from '../system/relaunch.ts'
import { argvHasDeepLink } from '../system/schemes.ts'

const RETRY_INTERVAL_MS = 500
const MAX_WAIT_MS = 5000

/** Told to the running instance with every request but the first, which it has answered already. */
const REPEATED = { isRepeated: true }

/** Whether this instance may run. Every refused request tells the running one of our arguments. */
export async function acquireSingleInstanceLock(): Promise<boolean> {
  const isOwnRelaunch = consumeOwnRelaunchMark()
  if (app.requestSingleInstanceLock()) return true
  // The running instance follows the link. Our predecessor doesn't: it is about to end.
  if (!isOwnRelaunch && argvHasDeepLink(process.argv)) return false

  console.info(
    'Single-instance lock is held; waiting for the previous instance to exit before quitting...',
  )
  const deadline = Date.now() + MAX_WAIT_MS
  do {
    await sleep(RETRY_INTERVAL_MS)
    if (app.requestSingleInstanceLock(REPEATED)) {
      console.info('Acquired the single-instance lock after the previous instance exited')
      return true
    }
  } while (Date.now() < deadline)
  return false
}

/** For the running instance, whose main window would take the keyboard again with each request. */
export function isRepeatedRequest(additionalData: unknown): boolean {
  return isDeepEqual(additionalData, REPEATED)
}
