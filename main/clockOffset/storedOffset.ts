import { CLOCK_LOG_PREFIX } from '../../shared/logPrefixes.ts'
import { isMissingFileError, replaceFile } from '../files.ts'
import { getUserDataPath, readUserDataFile } from '../userDataFiles.ts'

const FILE_NAME = 'clock-offset.json'
const MAX_STORED_OFFSET_AGE_MS = 604_800_000

export interface StoredClockOffset {
  readonly offsetMs: number
  /** In corrected time. */
  readonly measuredAt: number
}

export async function loadStoredClockOffset(): Promise<StoredClockOffset | undefined> {
  try {
    const fields = JSON.parse(await readUserDataFile(FILE_NAME))
    const stored = { offsetMs: Number(fields.offsetMs), measuredAt: Number(fields.measuredAt) }
    return Object.values(stored).every(Number.isFinite) ? stored : undefined
  } catch (error) {
    if (!isMissingFileError(error)) {
      console.warn(`${CLOCK_LOG_PREFIX} could not read the stored clock offset:`, error)
    }
    return undefined
  }
}

export async function saveStoredClockOffset(stored: StoredClockOffset): Promise<void> {
  try {
    await replaceFile(getUserDataPath(FILE_NAME), JSON.stringify(stored))
  } catch (error) {
    console.warn(`${CLOCK_LOG_PREFIX} could not save the measured clock offset:`, error)
  }
}

/** A negative age means that the system clock was set back, and so has another offset now. */
export function isStoredOffsetUsable(stored: StoredClockOffset, now: number): boolean {
  const ageMs = storedOffsetAgeMs(stored, now)
  return ageMs >= 0 && ageMs <= MAX_STORED_OFFSET_AGE_MS
}

/** `now` is the system's time. */
export function storedOffsetAgeMs(stored: StoredClockOffset, now: number): number {
  return now + stored.offsetMs - stored.measuredAt
}
