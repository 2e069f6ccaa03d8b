import type { EngineError } from './engineErrors.ts'
import type { shaka } from './shaka.ts'

/** The fields of the engine's events, which its declarations leave out. */
export interface EngineEvents {
  abrstatuschanged: object
  downloadfailed: { error: EngineError | null; context?: shaka.extern.RequestContext }
  error: { detail?: unknown }
  metadata: { payload?: shaka.extern.MetadataFrame }
  retry: { error: EngineError; preventDefault(): void }
  segmentappended: object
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
