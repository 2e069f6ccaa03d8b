import { trustCertificate } from './certificate.ts'
import { type Fault, Faults, type RequestPattern } from './faults.ts'
import { type Listener, type ListenOptions, listen, type ServiceName } from './listen.ts'
import { RequestLog } from './requestLog.ts'
import { loadSecrets, type Secrets } from './secrets.ts'

/** What every service is given. */
export interface Frame {
  /** Kept between runs and shared by all weekends: the place for caches. */
  readonly directory: string
  readonly secrets: Secrets
  /** Opens a port of the service's own; it closes when the weekend stops. */
  listen(service: ServiceName, options?: ListenOptions): Promise<Listener>
  /** For timers and child processes. The last one given runs first. */
  onStop(stop: () => unknown): void
}

export async function createFrame(directory: string) {
  const secrets = await loadSecrets(directory)
  trustCertificate(secrets.certificate)

  const faults = new Faults()
  const log = new RequestLog()
  const stops: (() => unknown)[] = [() => faults.clear()]

  const frame: Frame = {
    directory,
    secrets,
    async listen(service, options = {}) {
      const { certificate } = secrets
      const listener = await listen(service, options, { certificate, faults, log })
      stops.push(listener.close)
      return listener
    },
    onStop: (stop) => void stops.push(stop),
  }

  return {
    frame,
    calls: {
      addFault: (fault: Fault) => faults.add(fault),
      /** Clears the faults of all services, of one, or only those that were added with this path. */
      clearFaults: (service?: ServiceName, path?: string) => faults.clear(service, path),
      /** The oldest first. */
      getRequests: (pattern: RequestPattern) => log.find(pattern),
      clearRequests: () => log.clear(),
    },
    async stop() {
      for (const stop of stops.splice(0).reverse()) await stop()
    },
  }
}
