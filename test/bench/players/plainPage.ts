import { copyFile, mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { getEngineSettings } from '../../../renderer/players/engine/engineSettings.ts'
import { testBuildDir } from '../../../scripts/paths.ts'
import type { Config } from '../../../shared/config/config.ts'
import { PLAYER_SCRIPT } from '../../support/plainPlayer.ts'

const FOLDER = 'plain'

/**
 * Puts a page with the player package and nothing else among the application's own, so that it opens
 * in a player window. Gives what takes it away again.
 */
export async function installPlainPage(config: Config): Promise<() => Promise<void>> {
  const folder = join(testBuildDir, 'pages', FOLDER)
  await mkdir(folder, { recursive: true })
  await copyFile(PLAYER_SCRIPT, join(folder, 'player.js'))
  await writeFile(
    join(folder, 'index.html'),
    `<!doctype html>
    <body style="margin: 0; overflow: hidden">
    <video autoplay muted style="width: 100vw; height: 100vh"></video>
    <script src="/${FOLDER}/player.js"></script>
    <script type="module">
      const video = document.querySelector('video')
      const player = new shaka.Player()
      player.configure(${JSON.stringify(getEngineSettings(config))})
      // At the live edge it would have less to buffer and more frames to drop.
      video.addEventListener('timeupdate', () => {
        if (player.isDynamic()) video.currentTime = player.seekRange().end - ${config.baseTargetLatency}
      }, { once: true })
      await player.attach(video)
      await player.load(new URLSearchParams(location.search).get('manifest'))
    </script>`,
  )
  return () => rm(folder, { recursive: true, force: true })
}

export function getPlainPageAddress(manifest: string): string {
  // The route alone decides which kind of window opens.
  return `/${FOLDER}?${new URLSearchParams({ manifest })}#/player/plain`
}
