/*
 * Decides which page supplies the meeting on the home page, and what the window is called. Both
 * functions work only on their arguments and accept pages or meetings that haven't loaded yet.
 */
import type { Config } from '../../shared/config/config.ts'
import type { F1TVContentContainer, F1TVPageContent } from '../../shared/f1tv/contentModel.ts'
import { findMeetingContainer } from './meeting/schedule.ts'

/** The page whose meeting the home page shows: its own, or the one that `f1tvSchedulePageId` names. */
export function chooseShownPage(
  homePage: F1TVPageContent | undefined,
  schedulePage: F1TVPageContent | undefined,
  mode: Config['f1tvScheduleMode'],
): F1TVPageContent | undefined {
  if (mode === 'override' && findMeetingContainer(schedulePage)) return schedulePage
  // An empty schedule counts like a missing home page. Until the schedule page is there, the home
  // page stands in for it.
  if (mode === 'fallback' && !homePage?.schedules.length) return schedulePage ?? homePage
  return homePage
}

export function getWindowTitle(
  pageTitle: string | undefined,
  meeting: F1TVContentContainer | undefined,
): string {
  const { season, emfAttributes } = meeting?.metadata ?? {}
  // Recases words of four or more characters and leaves shorter ones alone: "FORMULA 1 GP" becomes
  // "Formula 1 GP". Without a page title, the season and the meeting's name are used, as far as
  // they are known.
  const subject = pageTitle
    ? pageTitle.replaceAll(
        /\w\S{3,}/g,
        (word) => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase(),
      )
    : [season, emfAttributes?.Meeting_Name || emfAttributes?.Global_Meeting_Name]
        .filter(Boolean)
        .join(' ')
  return subject ? `${subject} — Ravelton` : 'Ravelton'
}
