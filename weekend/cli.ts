/*
 * Starts a simulated weekend from command-line options and prints how to use it: services,
 * accounts, the settings for a client program, and finally the sessions. The weekend runs on after
 * the printing until a signal stops it.
 */
import { parseArgs } from 'node:util'
import { LOCAL_MAKER_PORT, SERVICES_VARIABLE } from '../shared/services.ts'
import {
  describeAccounts,
  describeRecording,
  describeServices,
  describeSession,
} from './describe.ts'
import { MINUTE_MS, type SessionKind } from './session/calendar.ts'
import type { Moment } from './session/truth.ts'
import { startWeekend } from './weekend.ts'

/**
 * Parsing is strict by default, so an unknown option or a stray argument throws before anything is
 * started.
 */
const { values } = parseArgs({
  options: {
    session: { type: 'string' },
    at: { type: 'string' },
    speed: { type: 'string' },
    seed: { type: 'string' },
    recording: { type: 'string' },
    'exact-frames': { type: 'boolean' },
    'late-lap-counts': { type: 'boolean' },
    'no-timing-auth': { type: 'boolean' },
  },
})

const weekend = await startWeekend({
  makerPort: LOCAL_MAKER_PORT,
  running: values.session as SessionKind | undefined,
  at: values.at === undefined ? undefined : readPoint(values.at),
  speed: values.speed === undefined ? undefined : Number(values.speed),
  seed: values.seed === undefined ? undefined : Number(values.seed),
  recording: values.recording,
  exactFrames: values['exact-frames'],
  lateLapCounts: values['late-lap-counts'],
  timingAuthorisation: !values['no-timing-auth'],
})
// With `once`, a second Ctrl+C meets no handler and ends the process even if stopping hangs.
// `stop` is passed without its object, so it must not rely on `this`.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, weekend.stop)

console.log(`${describeServices(weekend)}

${describeAccounts(weekend)}

To point a program at this weekend:
  NODE_EXTRA_CA_CERTS='${weekend.certificateFile}'
  ${SERVICES_VARIABLE}="$(curl -s ${weekend.controlAddress}/services)"
  --ignore-certificate-errors-spki-list=${weekend.certificateSpki}
`)
if (values.recording) console.log(`${await describeRecording(weekend)}\n`)
// Last, for it waits until the session has been simulated.
console.log(await describeSession(weekend))

/** Minutes since the start, or the name of a moment. */
function readPoint(text: string): number | Moment {
  // `12` becomes twelve minutes in milliseconds; text that is no number passes through unchecked
  // as the name of a moment.
  return Number.isNaN(Number(text)) ? (text as Moment) : Number(text) * MINUTE_MS
}
