/*
 * Copies the built engine into a temporary directory, starts it there as a child process and talks
 * to it through messages alone. First it gets input it must ignore and queries it can answer
 * without a feed, then it plays the weekend's live hub until it is told to stop. The events are
 * gathered in one list, whose exact content is checked before the live feed starts adding to it.
 */
import { fork } from 'node:child_process'
import { cp, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { projectRoot, testBuildDir } from '../../scripts/paths.ts'
import type { EngineCommand, EngineEvent } from '../../shared/liveTiming/engineProtocol.ts'
import { SERVICES_VARIABLE } from '../../shared/services.ts'
import { startWeekend } from '../../weekend/weekend.ts'

test('the built engine answers over its parent port and plays the hub, far from any node_modules', async () => {
  const weekend = await startWeekend()
  onTestFinished(() => weekend.stop())
  const directory = await mkdtemp(join(tmpdir(), 'ravelton-engine-'))
  onTestFinished(() => rm(directory, { recursive: true }))
  // Node takes the module type of a .js file from the nearest package.json, so that file has to
  // come along.
  for (const name of ['main', 'package.json']) {
    await cp(join(testBuildDir, name), join(directory, name), { recursive: true })
  }

  const engine = fork(
    join(projectRoot, 'shell/utility.ts'),
    [join(directory, 'main/ltEngine.js')],
    {
      serialization: 'advanced',
      execArgv: [],
      stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
      env: {
        [SERVICES_VARIABLE]: JSON.stringify(weekend.services),
        NODE_EXTRA_CA_CERTS: weekend.certificateFile,
      },
    },
  )
  // These callbacks run in reverse order, so the engine ends before its directory is removed and
  // the weekend stops.
  onTestFinished(() => void engine.kill())
  const events: EngineEvent[] = []
  engine.on('message', ({ data }: { data: EngineEvent }) => events.push(data))
  const send = (data: EngineCommand | null | { type: 'nonsense' }) => engine.send({ data })

  // None of the first three messages may produce an event or end the process; the replay command
  // comes before any replay exists. The answered ping proves that the engine still listens.
  send(null)
  send({ type: 'nonsense' })
  send({ type: 'replay-play', series: 'f1' })
  send({ type: 'ping', nonce: 7 })
  send({
    type: 'telemetry-query',
    series: 'f1',
    requestId: 't1',
    upToTs: 0,
    query: { kind: 'laps' },
  })
  await expect
    .poll(() => events)
    .toEqual([
      { type: 'ready' },
      { type: 'pong', nonce: 7 },
      { type: 'telemetry-result', requestId: 't1' },
    ])

  const { liveTiming, f1LivetimingProxyBaseURL } = weekend.services
  const config = { liveFeedSource: `${liveTiming}/signalr`, f1LivetimingProxyBaseURL }
  send({ type: 'start-live', series: 'f1', authToken: await weekend.control.issueToken(), config })
  await expect.poll(() => events.map(({ type }) => type)).toContain('delta')

  send({ type: 'stop', series: 'f1' })
  await expect.poll(() => weekend.control.countHubSubscribers()).toBe(0)
})
