import { readFileSync, realpathSync } from 'node:fs'
import { join, resolve } from 'node:path'

/** The build folder: the script that was started is `shell/launch.js` in it. */
export const appPath = resolve(realpathSync(process.argv[1] ?? '.'), '../..')

export const manifest: {
  readonly name: string
  readonly productName?: string
  readonly version: string
  readonly main: string
} = JSON.parse(readFileSync(join(appPath, 'package.json'), 'utf8'))
