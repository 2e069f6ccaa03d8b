import { RaceControlMessageSubCategory } from './raceControlCategories.ts'
import { raceControlMessageRules } from './raceControlRules.ts'
import type { RaceControlMessage } from './state.ts'

/** The message with what its text says put into fields; the same object when no rule knows the text. */
export function enhanceRaceControlMessage(message: RaceControlMessage): RaceControlMessage {
  const text = message.Message ?? ''
  const rule = raceControlMessageRules.find(({ match }) => match.test(text))
  return rule ? { ...message, SubCategory: rule.subCategory, ...rule.enhance?.(text) } : message
}

export function effectiveRaceControlCategory(message: RaceControlMessage): string | undefined {
  return message.SubCategory ?? message.Category
}

export function isTrackLimitsLapTimeDeletion(message: RaceControlMessage): boolean {
  return (
    effectiveRaceControlCategory(message) === RaceControlMessageSubCategory.LapTimeDeleted &&
    /TRACK LIMITS/i.test(message.Message ?? '')
  )
}
