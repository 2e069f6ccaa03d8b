import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'

export interface SecondStart {
  readonly argv: readonly string[]
  readonly workingDirectory: string
  readonly additionalData?: unknown
}

const MAX_SOCKET_PATH_BYTES = 100
const NOBODY_LISTENS = 3
const HAND_OVER_TIMEOUT_MS = 10_000

// Electron answers at once and Node connects only asynchronously, so a child process does it.
const HAND_OVER_SCRIPT = `
  const socket = require('node:net').connect(process.argv[1])
  socket.on('error', () => process.exit(${NOBODY_LISTENS}))
  process.stdin.pipe(socket)`

/**
 * Takes the lock of a user-data folder and gives back what releases it. When a running instance
 * holds it, that one is told of `start` and the answer is absent.
 */
export function takeLock(
  userDataPath: string,
  start: SecondStart,
  onSecondStart: (start: SecondStart) => void,
): (() => void) | undefined {
  const path = socketPath(userDataPath)
  let server = listen(path, onSecondStart)
  if (!server.listening) {
    const { status } = spawnSync(process.execPath, ['-e', HAND_OVER_SCRIPT, path], {
      input: JSON.stringify(start),
      timeout: HAND_OVER_TIMEOUT_MS,
    })
    if (status !== NOBODY_LISTENS) return undefined
    // The file is what a killed instance left behind.
    rmSync(path, { force: true })
    server = listen(path, onSecondStart)
  }
  return server.listening ? () => void server.close() : undefined
}

function listen(path: string, onSecondStart: (start: SecondStart) => void): Server {
  const server = createServer((socket) => {
    text(socket)
      // Whoever only asks whether the lock is held sends nothing.
      .then((message) => message && onSecondStart(JSON.parse(message)))
      .catch((error) => console.warn('[shell] could not take over a second start:', error))
  })
  // A socket is bound at once, so `listening` tells the outcome before this event does.
  return server.on('error', () => {}).listen(path)
}

function socketPath(userDataPath: string): string {
  const name = `instance-${createHash('sha256').update(userDataPath).digest('hex').slice(0, 16)}`
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
  const inUserData = join(userDataPath, 'instance.sock')
  return Buffer.byteLength(inUserData) <= MAX_SOCKET_PATH_BYTES
    ? inUserData
    : join(process.env.XDG_RUNTIME_DIR ?? tmpdir(), `${name}.sock`)
}
