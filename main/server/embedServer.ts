import { readFile } from 'node:fs/promises'
import type { EmbedSite } from '../../shared/embeds.ts'
import { services } from '../../shared/services.ts'
import { appFilePath } from '../appFiles.ts'
import { listenOnLoopback } from './loopback.ts'

const FIRST_PORT = 10301

let started: Promise<string> | undefined

/**
 * Resolves with the origin of the embeds' pages, "/twitch" and "/youtube". They run another site's
 * script, and whatever runs on the origin of our own pages can reach the main process, so they get
 * a port that serves nothing else. It opens with the first embed and is never closed.
 */
export function startEmbedServer(): Promise<string> {
  started ??= listen()
  return started
}

async function listen(): Promise<string> {
  const pageScript = await readFile(appFilePath('embeds', 'page.js'), 'utf8')
  const pages = new Map([
    ['/twitch', writePage('twitch', services.twitchEmbedScript, pageScript)],
    ['/youtube', writePage('youtube', services.youtubeEmbedScript, pageScript)],
  ])
  const { port } = await listenOnLoopback(FIRST_PORT, (request, response) => {
    const page = pages.get(request.url ?? '')
    if (page) response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(page)
    else response.writeHead(404).end()
  })
  return `http://localhost:${port}`
}

function writePage(site: EmbedSite, siteScriptAddress: string, pageScript: string): string {
  const attribute = siteScriptAddress.replaceAll('&', '&amp;').replaceAll('"', '&quot;')
  return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<title>Ravelton</title>
<style>
  body { margin: 0; background: #121212 }
  #${site}-embed { height: 100vh }
  iframe { display: block; margin: 0; border: 0 }
</style>
</head>
<body data-site="${site}" data-script="${attribute}">
<div id="${site}-embed"></div>
<script>${pageScript}</script>
</body>
</html>`
}
