/*
 * Checks that a folder of archive files, written here from a simulated qualifying session, can be
 * served as a recording. The test builds the folder with `Recording`, gives it a session info of
 * its own, starts a weekend on it, and then asks the archive for files and the circuit service for
 * a circuit. The circuit is derived from timing and positions alone, so it can be measured against
 * the `CIRCUIT` that the simulation drove on.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { createCalendar } from '../session/calendar.ts'
import { CIRCUIT, SECTORS } from '../session/circuit.ts'
import { startWeekend } from '../weekend.ts'
import { fileNameOf, Recording } from './recording.ts'

test('a folder of archive files is served, with a circuit made from its positions', {
  timeout: 120_000,
}, async () => {
  const folder = await mkdtemp(join(tmpdir(), 'recording-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const { sessions } = createCalendar('race', Date.now())
  const [qualifying] = sessions
    .filter(({ kind }) => kind === 'qualifying')
    .map((one) => new Recording(one))
  for (const topic of ['TimingData', 'Position.z'] as const) {
    await writeFile(join(folder, fileNameOf(topic)), (await qualifying?.getFile(topic)) ?? '')
  }
  // The letters outside ASCII make the path go through percent-encoding in `fetch`; key 77 comes
  // back in the circuit's address below.
  const info = { Path: '2021/São_Tomé/Qualifying/', Meeting: { Circuit: { Key: 77 } } }
  await writeFile(
    join(folder, fileNameOf('SessionInfo')),
    `\uFEFF00:00:00.000${JSON.stringify(info)}\r\n`,
  )

  const { services, stop } = await startWeekend({ recording: folder, timingAuthorisation: false })
  onTestFinished(stop)
  const statusOf = async (name: string) =>
    (await fetch(`${services.liveTiming}/static/${info.Path}${name}.jsonStream`)).status
  // `LapCount` was never written to the folder, so it has to be missing, not made up.
  expect([await statusOf('SessionInfo'), await statusOf('LapCount')]).toEqual([200, 404])

  const headers = { 'x-rv-api-terms-accepted': 'true' }
  const answer = await fetch(new URL('/api/v2/circuits/77/2021', services.f1rvAPIEndpoint), {
    headers,
  })
  const { sectors } = (await answer.json()).features as {
    sectors: { segments: { length: number }[] }[]
  }
  expect(sectors.map(({ segments }) => segments.length)).toEqual(
    SECTORS.map(({ length }) => length),
  )
  // A segment's `length` is the distance from the start of the lap to where it begins, in tenths
  // of a metre. The first therefore belongs at 0, and the one at index 3 at `miniSectorEnds[2]`.
  const errorsInMetres = sectors
    .flatMap(({ segments }) => segments)
    .map(({ length }, index) => Math.abs(length / 10 - (CIRCUIT.miniSectorEnds[index - 1] ?? 0)))
  expect(Math.max(...errorsInMetres)).toBeLessThan(50)
})
