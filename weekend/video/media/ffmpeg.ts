import { execFile } from 'node:child_process'
import { constants } from 'node:fs'
import { access, chmod, copyFile, mkdir, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { promisify } from 'node:util'

/** All that decides what ffmpeg makes. */
export interface Recipe {
  /** Without the output file. */
  readonly args: readonly string[]
  /** Texts that the arguments refer to, by file name. */
  readonly files?: Readonly<Record<string, string>>
}

/** Holds DejaVu Sans Bold while a recipe runs. */
export const FONT_DIRECTORY = 'fonts'

const require = createRequire(import.meta.url)

/** Runs `recipe` in an empty directory and gives the path of the file that it made there. */
export async function runFfmpeg(
  { args, files }: Recipe,
  directory: string,
  signal: AbortSignal,
): Promise<string> {
  const font = require.resolve('dejavu-fonts-ttf/ttf/DejaVuSans-Bold.ttf')
  await mkdir(join(directory, FONT_DIRECTORY))
  await copyFile(font, join(directory, FONT_DIRECTORY, 'font.ttf'))
  // Without a configuration of its own, ffmpeg first indexes every font of the machine.
  for (const [name, text] of Object.entries({ ...files, 'fonts.conf': '<fontconfig/>' })) {
    await writeFile(join(directory, name), text)
  }

  const output = join(directory, 'output')
  await promisify(execFile)(await findFfmpeg(), ['-nostdin', '-v', 'error', ...args, output], {
    cwd: directory,
    env: { ...process.env, FONTCONFIG_FILE: join(directory, 'fonts.conf') },
    signal,
  })
  return output
}

async function findFfmpeg(): Promise<string> {
  // Loaded late: the package throws on a platform that it has no binary for.
  const { path } = await import('@ffmpeg-installer/ffmpeg')
  // The script that marks it executable doesn't run on every installation.
  await access(path, constants.X_OK).catch(() => chmod(path, 0o755))
  return path
}
