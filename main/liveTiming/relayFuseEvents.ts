/*
 * Keeps the latest relay fuse events in memory and lets pages record, read and clear them. Each
 * change makes a new array, so a list that was handed out earlier stays as it was.
 */
import { RelayFuseTelemetryChannel } from '../../shared/ipc/relayFuseTelemetry.ts'
import type { RelayFuseEvent } from '../../shared/liveTiming/relay.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest } from '../ipc/requests.ts'

const RELAY_FUSE_TELEMETRY_MAX = 200

let events: readonly RelayFuseEvent[] = []

export function recordRelayFuseEvent(event: RelayFuseEvent | undefined): void {
  // An absent event is ignored. With 200 held, one more makes 201 and the slice drops the oldest.
  if (event) events = [...events, event].slice(-RELAY_FUSE_TELEMETRY_MAX)
}

/** The latest attempts to start a feed from the relay, oldest first. */
export function getRelayFuseEvents(): readonly RelayFuseEvent[] {
  return events
}

export function registerRelayFuseTelemetryIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(RelayFuseTelemetryChannel.RECORD, (_, event) => recordRelayFuseEvent(event)),
    handleRequest(RelayFuseTelemetryChannel.GET, getRelayFuseEvents),
    handleRequest(RelayFuseTelemetryChannel.CLEAR, () => {
      events = []
    }),
  )
}
