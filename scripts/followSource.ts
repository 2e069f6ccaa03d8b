import { globSync, watch } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import { createServer, type ViteDevServer } from 'vite'
import { errorMessage } from '../shared/errors.ts'
import { buildApp, buildConfig } from './build.ts'
import type { Launched } from './launch.ts'
import { projectRoot } from './paths.ts'

/** Code in these folders runs outside the pages, so a change needs a new start. */
const RESTARTING_FOLDERS = [
  'main',
  'shared',
  'shell',
  'renderer/bridge',
  'renderer/auth_window',
  'renderer/embeds',
]
/** An editor or a checkout writes several files in a row. */
const SETTLE_MS = 150

/**
 * Runs the application in `buildDir` with its pages served from their sources, and builds and
 * starts it again whenever other code changes. Resolves with the exit code once the user ends it.
 */
export async function followSource(buildDir: string, launch: () => Launched): Promise<number> {
  const pages = await servePages(buildDir)
  const exit = Promise.withResolvers<number>()
  let running: Launched | undefined

  async function run(): Promise<void> {
    await pointDocumentsAt(pages, buildDir)
    const launched = launch()
    running = launched
    launched.ended.then((code) => running === launched && exit.resolve(code), exit.reject)
  }

  async function restart(): Promise<void> {
    console.log('The code has changed: starting again.')
    const previous = running
    running = undefined
    previous?.signal('SIGINT')
    await previous?.ended
    await buildApp(buildDir, { withoutPages: true })
    await run()
  }

  let turn = run().catch(exit.reject)
  let settling: NodeJS.Timeout | undefined
  for (const folder of RESTARTING_FOLDERS) {
    watch(resolve(projectRoot, folder), { recursive: true }, (_event, file) => {
      if (!file || /\.test\.tsx?$/.test(file)) return
      clearTimeout(settling)
      settling = setTimeout(() => {
        // After a failed build nothing runs until the next change.
        turn = turn.then(restart).catch((error) => console.error(errorMessage(error)))
      }, SETTLE_MS)
    })
  }
  // While nothing runs there is no application whose end would end this script.
  process.on('SIGINT', () => running ?? exit.resolve(0))

  return exit.promise.finally(() => pages.close())
}

async function servePages(buildDir: string): Promise<ViteDevServer> {
  // The build has set this to "production", which would switch the hot updates off.
  process.env.NODE_ENV = 'development'
  const { root, plugins } = buildConfig(buildDir)
  const server = await createServer({
    configFile: false,
    root,
    plugins,
    logLevel: 'warn',
    cacheDir: resolve(buildDir, '../dev-cache'),
    server: { host: '127.0.0.1', fs: { allow: [projectRoot] } },
  })
  await server.listen()
  // The documents come from the application's own server, so pictures and sounds need whole addresses.
  server.config.server.origin = new URL(server.resolvedUrls?.local[0] ?? '').origin
  return server
}

/** Replaces each built document by its source, with the scripts loaded from the development server. */
async function pointDocumentsAt(server: ViteDevServer, buildDir: string): Promise<void> {
  const { root, server: options } = server.config
  for (const path of globSync('*/index.html', { cwd: root })) {
    const built = resolve(buildDir, 'pages', path)
    const source = await readFile(resolve(root, path), 'utf8')
    const address = `/${path.replaceAll('\\', '/')}`
    const html = (await server.transformIndexHtml(address, source)).replace(
      /(?<=src="|href="|from ")\.{0,2}\/[^"]*/g,
      (reference) => new URL(reference, `${options.origin}${address}`).href,
    )
    await writeFile(built, html)
  }
}
