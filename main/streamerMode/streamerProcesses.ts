import {
  type RunningProcess,
  type StreamerDetection,
  StreamerModeChannel,
  type StreamerProcess,
  type StreamerSoftware,
} from '../../shared/ipc/streamerMode.ts'
import type { Remover } from '../../shared/remover.ts'
import { handleRequest } from '../ipc/requests.ts'
import { STREAMER_SOFTWARE } from './streamerSoftware.ts'

type Executable = StreamerSoftware['executables'][number]

export function registerStreamerModeIPCHandlers(): Remover {
  return handleRequest(StreamerModeChannel.GET_STREAMER_PROCESSES, handleGetStreamerProcesses)
}

async function handleGetStreamerProcesses(): Promise<StreamerDetection> {
  const streamerProcesses = await getStreamerProcesses()
  return { detected: streamerProcesses.length > 0, streamerProcesses }
}

async function getStreamerProcesses(): Promise<StreamerProcess[]> {
  const found: StreamerProcess[] = []
  for (const running of await findCandidates()) {
    const streamerSoftware = STREAMER_SOFTWARE.find(({ executables }) =>
      executables.some((executable) => identifies(executable, running)),
    )
    if (streamerSoftware && (await isBusyEnough(running, streamerSoftware))) {
      found.push({ streamerSoftware, process: running })
    }
  }
  return found
}

/** The other processes that fit one of this platform's executables, in any letter case. */
async function findCandidates(): Promise<RunningProcess[]> {
  const wanted = STREAMER_SOFTWARE.flatMap(({ executables }) => executables).filter(
    ({ os }) => os === process.platform,
  )
  const { default: find } = await import('find-process')
  // The finder's own filter reads whole command lines, so it is asked for every process.
  const everyProcess = await find('name', '')
  return everyProcess.filter(
    (running) =>
      running.pid !== process.pid &&
      wanted.some((executable) =>
        nameOrPath(running, executable).toLowerCase().includes(executable.name.toLowerCase()),
      ),
  )
}

function identifies(executable: Executable, running: RunningProcess): boolean {
  if (nameOrPath(running, executable).includes(executable.name)) return true
  // Linux's "obs" would be found in every command line that mentions "jobs" or "blobs".
  if (executable.os === 'linux' || isPartOfPath(executable)) return false
  return running.cmd?.includes(executable.name) ?? false
}

/** The text of a process in which to look for this executable. */
function nameOrPath({ name, bin }: RunningProcess, executable: Executable): string {
  return isPartOfPath(executable) ? (bin ?? '').replaceAll('\\', '/') : name
}

/** A folder or an application bundle is never part of a process's name. */
function isPartOfPath({ name }: Executable): boolean {
  return name.includes('/') || name.endsWith('.app')
}

async function isBusyEnough(
  { pid }: RunningProcess,
  { minCPUUsage }: StreamerSoftware,
): Promise<boolean> {
  if (minCPUUsage === undefined) return true
  const { default: pidusage } = await import('pidusage')
  const { cpu } = await pidusage(pid).catch(() => ({ cpu: 0 }))
  return cpu >= minCPUUsage
}
