import type { EngineError } from './engineErrors.ts'
import type { shaka } from './shaka.ts'

/** The fields of the engine's events, which its declarations leave out. */
export interface EngineEvents {
  abrstatuschanged: object
  buffering: { buffering: boolean }
  canupdatestarttime: object
  configurationchanged: object
  downloadfailed: {
    error: EngineError | null
    request: shaka.extern.Request
    context?: shaka.extern.RequestContext
  }
  error: { detail?: unknown }
  manifestupdated: object
  metadata: { payload?: shaka.extern.MetadataFrame; startTime: number }
  retry: { error: EngineError; preventDefault(): void }
  segmentappended: { start: number; end: number; contentType: string }
  trackschanged: object
  variantchanged: object
}

/** The listener goes with the engine, when that is destroyed. */
export function onEngineEvent<Type extends keyof EngineEvents>(
  target: shaka.util.FakeEventTarget,
  type: Type,
  listener: (event: EngineEvents[Type]) => void,
): void {
  target.addEventListener(type, (event: unknown) => listener(event as EngineEvents[Type]))
}
