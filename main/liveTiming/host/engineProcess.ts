/*
 * Forks the engine as a utility process, restarts it when it exits and passes messages both ways.
 * The module variable `engine` names the current process: starting sets it, an exit or the remover
 * clears it, and listeners compare their own child with it to ignore a process that no longer
 * counts.
 */
import { type UtilityProcess, utilityProcess } from 'electron'
import {
  ENGINE_EXEC_ARGV,
  type EngineCommand,
  type EngineEvent,
  TLS_BLOCKLIST_ARG,
} from '../../../shared/liveTiming/engineProtocol.ts'
import type { Remover } from '../../../shared/remover.ts'
import { appFilePath } from '../../appFiles.ts'
import { forwardStreamToMainLog } from '../../logging/forwardStream.ts'

export interface EngineSupervision {
  /** Asked at every start. */
  readonly getBlockedKeys: () => readonly string[]
  readonly onEvent: (event: EngineEvent) => void
  /**
   * Called after an exit that wasn't requested. If there is no pause, the next process has already
   * been forked by then.
   */
  readonly onExit: () => void
}

const SERVICE_NAME = 'lt-engine'
const CRASH_LOOP_EXITS = 3
const CRASH_LOOP_SPAN_MS = 10_000
const FIRST_PAUSE_MS = 500
const MAX_PAUSE_MS = 30_000

let engine: UtilityProcess | undefined

/**
 * Commands aren't queued. Whatever must survive a restart has to be sent again once the new engine
 * reports ready.
 */
export function postToEngine(command: EngineCommand): void {
  if (engine) engine.postMessage(command)
  else console.warn('[lt-engine host] no engine process; dropping command', command.type)
}

/** Starts the engine, and again whenever it exits. */
export function keepEngineRunning({ getBlockedKeys, onEvent, onExit }: EngineSupervision): Remover {
  const nextPauseMs = createRestartPauses()
  let restartTimer: NodeJS.Timeout | undefined

  function start(): void {
    const child = forkEngine(getBlockedKeys())
    const startedAt = Date.now()
    engine = child
    child.on('message', (event) => {
      if (engine === child) onEvent(event)
    })
    child.on('exit', (code) => {
      // After the remover has run, `engine` is undefined, so the exit caused by its kill starts
      // nothing.
      if (engine !== child) return
      engine = undefined
      const pauseMs = nextPauseMs(startedAt, Date.now())
      const when = pauseMs > 0 ? ` in ${pauseMs} ms` : ''
      console.warn(`[lt-engine host] engine exited (code ${code}); restarting${when}`)
      if (pauseMs > 0) restartTimer = setTimeout(start, pauseMs)
      else start()
      onExit()
    })
  }

  start()
  return () => {
    const running = engine
    engine = undefined
    // Covers a stop during a pause, when there is no process to kill but a restart is pending.
    clearTimeout(restartTimer)
    running?.kill()
  }
}

function forkEngine(blockedKeys: readonly string[]): UtilityProcess {
  const child = utilityProcess.fork(
    appFilePath('main', 'ltEngine.js'),
    [TLS_BLOCKLIST_ARG + blockedKeys.join(',')],
    { serviceName: SERVICE_NAME, stdio: 'pipe', execArgv: [...ENGINE_EXEC_ARGV] },
  )
  forwardStreamToMainLog(child.stdout, 'INFO', SERVICE_NAME, process.stdout)
  forwardStreamToMainLog(child.stderr, 'ERROR', SERVICE_NAME, process.stderr)
  child.on('spawn', () => console.log(`[lt-engine host] engine started (pid ${child.pid})`))
  // Without a listener, an engine that runs out of memory would raise the error in this process.
  child.on('error', (type, location) =>
    console.error(`[lt-engine host] engine failed: ${type} at ${location}`),
  )
  return child
}

/** No pause until engines die in quick succession; from then on it doubles, until one has lasted. */
function createRestartPauses(): (startedAt: number, exitedAt: number) => number {
  let recentExits: number[] = []
  let pauseMs = 0
  return (startedAt, exitedAt) => {
    recentExits = [...recentExits.filter((at) => exitedAt - at < CRASH_LOOP_SPAN_MS), exitedAt]
    // A life of 10 s also outlasts the span of all earlier exits, so the count begins again at
    // one. Otherwise the third exit within 10 s brings 500 ms, then 1000, 2000 and so on up to 30
    // 000.
    if (exitedAt - startedAt >= CRASH_LOOP_SPAN_MS) pauseMs = 0
    else if (pauseMs > 0) pauseMs = Math.min(2 * pauseMs, MAX_PAUSE_MS)
    else if (recentExits.length >= CRASH_LOOP_EXITS) pauseMs = FIRST_PAUSE_MS
    return pauseMs
  }
}
