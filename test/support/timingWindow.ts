// The timing window as a user reads it, and a race as the weekend knows it, in one form.

import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { lapTimeText, secondsText } from '../../weekend/session/texts.ts'
import type { CarTruth, Truth } from '../../weekend/session/truth.ts'

/** Settings for a delay of 2 s and no dialog in the way. */
export const TIMING_WINDOW_CONFIG = {
  baseTargetLatency: 2,
  f1DefaultLiveTimingOffset: 0,
  telemetryShowPopoutWindowDialogOnStart: false,
}

/** The columns that `raceOnScreen` reads. */
export const COMPARED_COLUMNS = [
  'driver-tag',
  'laps-driven',
  'pit-stops',
  'best-lap-time',
  'gap-to-leader',
  'interval',
  'tire-compound',
  'tire-age',
]

/**
 * Keyed by the truth's own type, so a new track status fails to compile until it has a text here.
 */
const TRACK_STATUS_TEXTS: Readonly<Record<Truth['trackStatus'], string>> = {
  AllClear: 'Track Clear',
  Yellow: 'Yellow Flag',
  SCDeployed: 'Safety Car',
  Red: 'Red Flag',
  VSCDeployed: 'VSC',
  VSCEnding: 'VSC Ending',
}

/**
 * All values are read in one call into the page, so they belong to the same moment. No column is
 * filtered out: the table has to show just `COMPARED_COLUMNS`, in that order, for its rows to
 * equal those of `raceToShow`.
 */
export function raceOnScreen(page: Page) {
  return page.evaluate(() => ({
    lap: document.querySelector('[aria-label="Lap"] dd')?.textContent,
    trackStatus: document.querySelector('[aria-label="Track status"]')?.textContent,
    rows: [...document.querySelectorAll<HTMLTableRowElement>('tr[data-driver]')].map((row) =>
      [...row.cells]
        .map((cell) => cell.querySelector('[role="img"]')?.ariaLabel ?? cell.textContent)
        .join(' ')
        .replace('used ', '')
        .trim(),
    ),
  }))
}

/**
 * Rows follow the order of `truth.cars`, which has to be the order of the table.
 */
export function raceToShow(truth: Truth): Awaited<ReturnType<typeof raceOnScreen>> {
  return {
    lap: `${truth.lap} / ${truth.totalLaps}`,
    trackStatus: TRACK_STATUS_TEXTS[truth.trackStatus],
    rows: truth.cars.map((car) => {
      const timing = [
        `${car.position}${car.tla}`,
        car.laps,
        car.pitStops,
        lapText(car.bestLapMs),
        gapText(car.gap),
        gapText(car.interval),
      ].join(' ')
      // With the tyres unknown, the row is matched up to its interval. The trailing space closes
      // that value, so `+1.2` doesn't match `+1.23`, and some tyre text must follow, as the
      // screen's rows are trimmed.
      return car.tyres ? `${timing} ${tyresText(car.tyres)}` : expect.stringContaining(`${timing} `)
    }),
  }
}

/** The cards of the layout "Overview", each value found by its label. */
export function cardsOnScreen(page: Page) {
  return page.locator('div[data-driver]').evaluateAll((cards) =>
    cards.map((card) => {
      const text = (selector: string) => card.querySelector(selector)?.textContent
      const value = (label: string) => text(`[aria-label="${label}"] > span`)
      // The compound is the label of the image and the age is the text right after it. A card
      // without tyres gives the text "undefined undefined" instead of throwing.
      const tyre = card.querySelector('.stints [role="img"]')
      return {
        plate: text('.plate'),
        last: value('Last'),
        best: value('Best'),
        interval: value('Interval'),
        gap: value('Gap'),
        tyres: `${tyre?.ariaLabel?.replace('used ', '')} ${tyre?.nextSibling?.textContent}`,
      }
    }),
  )
}

export function cardsToShow({ cars }: Truth) {
  return cars.map((car) => ({
    plate: `${car.position}${car.tla}`,
    last: lastLapText(car),
    best: lapText(car.bestLapMs),
    interval: gapText(car.interval),
    gap: gapText(car.gap),
    tyres: car.tyres ? tyresText(car.tyres) : expect.any(String),
  }))
}

/**
 * No gap gives a dash, a gap of one lap gives `1L`, and a gap of 0 ms is still an object, so it
 * gets a plus and its seconds.
 */
export function gapText(gap: CarTruth['gap']): string {
  if (!gap) return '—'
  return 'laps' in gap ? `${gap.laps}L` : `+${secondsText(gap.ms)}`
}

function tyresText({ compound, ageLaps }: NonNullable<CarTruth['tyres']>): string {
  return `${compound.toLowerCase()} ${ageLaps}`
}

function lapText(lapMs: number | undefined): string {
  return lapMs ? lapTimeText(lapMs) : '—'
}

/** The truth doesn't tell whether a car has just left the pits, nor whether it has only stopped. */
function lastLapText({ isRetired, inPit, lastLapMs }: CarTruth): unknown {
  // Checked before the pits, so a retired car that stands in them is still expected to read as
  // retired.
  if (isRetired) return expect.toBeOneOf(['RETIRED', 'STOP'])
  return inPit ? 'IN PIT' : expect.toBeOneOf([lapText(lastLapMs), 'PIT OUT'])
}
