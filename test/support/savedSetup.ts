import type { Setup } from '../../shared/ipc/setupManager.ts'

/** A setup without windows, whose id follows from its name. */
export function savedSetup(name: string): Setup {
  const savedAt = '2025-03-16T04:00:00.000Z'
  return {
    id: `id-${name}`,
    name,
    version: 1,
    displays: [],
    windows: [],
    insertedAt: savedAt,
    updatedAt: savedAt,
  }
}
