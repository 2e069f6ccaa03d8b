import { copyFile, mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { getEngineSettings } from '../../../renderer/players/engine/engineSettings.ts'
import { testBuildDir } from '../../../scripts/paths.ts'
import type { Config } from '../../../shared/config/config.ts'
import { PLAYER_SCRIPT } from '../../support/plainPlayer.ts'

const FOLDER = 'plain'
/** Among the files that windows may keep, as Ravelton's own player code is. */
const SCRIPT = 'assets/plain-player.js'

/**
 * Puts a page with the player package and nothing else among the application's own, so that it opens
 * in a player window. Gives what takes it away again.
 */
export async function installPlainPage(config: Config): Promise<() => Promise<void>> {
  const folder = join(testBuildDir, 'pages', FOLDER)
  const script = join(testBuildDir, 'pages', SCRIPT)
  await mkdir(folder, { recursive: true })
  await copyFile(PLAYER_SCRIPT, script)
  await writeFile(
    join(folder, 'index.html'),
    `<!doctype html>
    <body style="margin: 0; overflow: hidden">
    <video autoplay muted style="width: 100vw; height: 100vh"></video>
    <script src="/${SCRIPT}"></script>
    <script type="module">
      const video = document.querySelector('video')
      const player = new shaka.Player()
      player.configure(${JSON.stringify(getEngineSettings(config))})
      // At the live edge it would have less to buffer. Ravelton too goes back after its first frame.
      const fallBehind = () => {
        video.currentTime = player.seekRange().end - ${config.baseTargetLatency}
      }
      await player.attach(video)
      video.requestVideoFrameCallback(() => setTimeout(fallBehind))
      await player.load(new URLSearchParams(location.search).get('manifest'))
    </script>`,
  )
  return async () => {
    await rm(folder, { recursive: true, force: true })
    await rm(script, { force: true })
  }
}

export function getPlainPageAddress(manifest: string): string {
  // The route alone decides which kind of window opens.
  return `/${FOLDER}?${new URLSearchParams({ manifest })}#/player/plain`
}
