/*
 * Derives a session's kind, season and display label from the feed's session info, where fields
 * may be missing.
 */
import type { SessionInfo } from './state.ts'

export enum SessionType {
  PRACTICE = 'practice',
  QUALIFYING = 'qualifying',
  RACE = 'race',
  SPRINT_RACE = 'sprint_race',
}

export function sessionTypeFromSessionInfo({ Type, Name }: SessionInfo): SessionType {
  if (Type === 'Qualifying') return SessionType.QUALIFYING
  // Whatever is neither qualifying nor a race counts as practice, even info without a type.
  if (Type !== 'Race') return SessionType.PRACTICE
  // In its first season the sprint was called "Sprint Qualifying".
  const isSprint = Name === 'Sprint' || Name === 'Sprint Qualifying'
  return isSprint ? SessionType.SPRINT_RACE : SessionType.RACE
}

export function seasonFromSessionInfo(info: SessionInfo | undefined): string | undefined {
  // The start date is read only when the path is missing: "2025/a/b/" gives "2025".
  return info?.Path?.split('/')[0] ?? info?.StartDate?.split('-')[0]
}

/** "British GP: Race". */
export function sessionLabelFromSessionInfo(info: SessionInfo | undefined): string | undefined {
  const meeting = info?.Meeting?.Name?.trim()
  const session = info?.Name?.trim()
  return meeting && session ? `${shortGrandPrixName(meeting)}: ${session}` : undefined
}

export function shortGrandPrixName(name: string): string {
  // Needs a space before "Grand", so a bare "Grand Prix" stays whole.
  return name.trim().replace(/\s+Grand\s+Prix$/i, ' GP')
}
