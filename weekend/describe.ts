/*
 * Turns a running weekend into plain-text tables for the terminal. Services and accounts are read
 * straight from the weekend object, while sessions and the recording are asked of its control and
 * so come as promises.
 */
import { MINUTE_MS } from './session/calendar.ts'
import type { Weekend } from './weekend.ts'

export function describeServices({ services, controlAddress }: Weekend): string {
  const addresses = Object.entries({ ...services, control: controlAddress }).filter(
    (entry): entry is [string, string] => typeof entry[1] === 'string' && entry[1].includes('://'),
  )
  return table('Services', addresses)
}

export function describeAccounts({ accounts }: Weekend): string {
  const rows = Object.values(accounts).map((one) => [one.login, one.password, one.description])
  return table('Accounts (user name, password)', rows)
}

export async function describeSession({ control }: Weekend): Promise<string> {
  const { sessions } = await control.getCalendar()
  const { sessionMs, lap, totalLaps, part, trackStatus, cars } = await control.getTruth()
  // The sign only chooses the wording below; 90 seconds before the start reads as `starts in 2
  // min`.
  const minutes = Math.abs(sessionMs / MINUTE_MS).toFixed(0)
  // Entries without a value, such as the lap or the part, are falsy and get filtered out before
  // joining.
  const progress = [
    sessionMs < 0 ? `starts in ${minutes} min` : `running for ${minutes} min`,
    lap && `lap ${lap} of ${totalLaps}`,
    part && `Q${part}`,
    trackStatus,
    `${cars[0]?.tla} leads`,
  ]
  // The progress belongs to the running session; each other row shows its state and path.
  const rows = sessions.map(({ meeting, name, state, path }) => [
    meeting.name,
    name,
    state === 'running' ? progress.filter(Boolean).join(', ') : `${state}: ${path}`,
  ])
  return table('Sessions', rows)
}

/** For a weekend that was started with a recording. */
export async function describeRecording({ control }: Weekend): Promise<string> {
  // `encodeURI` leaves the slashes of the path alone but escapes spaces.
  const link = `ravelton://app/live-timing/replay/${encodeURI((await control.getImportedPath()) ?? '')}`
  return `Sign in, then open the recording from another terminal with:\n  npm start -- ${link}`
}

function table(title: string, rows: readonly (readonly string[])[]): string {
  const widthOf = (column: number) => Math.max(...rows.map((row) => row[column]?.length ?? 0))
  const lines = rows.map((row) => row.map((cell, column) => cell.padEnd(widthOf(column))))
  // Trimming removes the padding that the last column would otherwise leave at the end of a line.
  return [title, ...lines.map((cells) => `  ${cells.join('  ').trimEnd()}`)].join('\n')
}
