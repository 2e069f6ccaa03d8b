import { cp, rm, writeFile } from 'node:fs/promises'
import { relative, resolve } from 'node:path'
import react from '@vitejs/plugin-react'
import {
  createBuilder,
  type EnvironmentOptions,
  type InlineConfig,
  normalizePath,
  type Plugin,
} from 'vite'
import manifest from '../package.json' with { type: 'json' }
import { readElectronMethods } from './electronMethods.ts'
import { projectRoot } from './paths.ts'

const ENGINE_ENTRY = 'main/ltEngine/main.ts'

/** The builds that write into the folder of page files. */
const PAGE_ENVIRONMENTS = ['client', 'overlay', 'explorer']

/** These read their own files while they run, so they are copied instead of bundled. */
const COPIED_PACKAGES = ['playwright-core', 'x11']

/** The bundler collects the licences of scripts, but not those of fonts and pictures. */
const ARTWORK_LICENSES = {
  'exo-2.txt': 'node_modules/@fontsource-variable/exo-2/LICENSE',
  'league-spartan.txt': 'renderer/stream_overlay/fonts/LICENSE',
  'twemoji.txt': 'renderer/components/countries/twemojiCredit.txt',
}

const fromRoot = (path: string) => resolve(projectRoot, path)

/**
 * Under Node the hub client loads transports from node_modules while it runs, which a built
 * application doesn't have. It is handed the one that it needs instead.
 */
const selfContainedHubClient = patchPackage(
  'self-contained-hub-client',
  /@microsoft\/signalr\/dist\/\w+\/HttpConnection\.js$/,
  /typeof require !== "undefined"/,
  'false',
)

/** The player's style sheet would fetch a web font from outside in every player window. */
const playerStylesWithoutFont = patchPackage(
  'player-styles-without-font',
  /shaka-player\/dist\/controls[.\w]*\.css$/,
  /@font-face\{[^}]*\}/g,
  '',
)

/**
 * When the playlist of a newly chosen stream can't be fetched, the player package reports the failure but
 * doesn't mark the stream as failed (`hasError`, here "Cd"). `retryStreaming` then leaves it out, and its
 * sound or picture never comes back.
 */
const playerWithRetriedPlaylists = patchPackage(
  'player-with-retried-playlists',
  /shaka-player\/dist\/shaka-player\.ui-es2021\.js$/,
  /createSegmentIndex\(\)\}catch\(f\)\{(?=await Kn\(a,b,f\);return\})/,
  '$&b.Cd=!0;',
)

/** Several environments write into one folder, so each has a name of its own for its packages' licences. */
const licensesByEnvironment: Plugin = {
  name: 'licenses-by-environment',
  configEnvironment: (name) => ({ build: { license: { fileName: `licenses/${name}.md` } } }),
}

/**
 * A stream whose quality changes right after a seek, while its buffer is still being cleared, is left out for good: its
 * update finds the clearing under way and gives up, but stays noted as pending (`updateTimer`, here "qb"), so no other
 * is scheduled. The picture or the sound then stands still without an error.
 */
const playerWithUpdatesAfterClearing = patchPackage(
  'player-with-updates-after-clearing',
  /shaka-player\/dist\/shaka-player\.ui-es2021\.js$/,
  /if\(!b\.Ua&&b\.qb!=null&&!b\.Qb\)(?=if\(b\.qb=null,)/,
  'if(b.Ua||b.Qb)b.qb=null;$&',
)

/**
 * When a seek clears a stream's buffer while the playlist of its new quality is still on its way, the interrupted update
 * goes on beside the one that follows the clearing. Pictures then reach the decoder before their header, and the player
 * stays paused. So an update ends here if another is running (`performingUpdate`, here "Ua"), is scheduled (`updateTimer`,
 * "qb") or will follow the clearing (`clearingBuffer`, "Qb").
 */
const playerWithSingleUpdates = patchPackage(
  'player-with-single-updates',
  /shaka-player\/dist\/shaka-player\.ui-es2021\.js$/,
  /b\.Ua\|\|b\.qb\|\|sn\(a,b,0\);return\}\}(?=if\(b\.Nc&&!b\.Nc\.stream\.segmentIndex\))/,
  '$&if(b.Ua||b.qb||b.Qb)return;',
)

/**
 * Picture and sound stop buffering while the subtitles lag behind them, so the picture stands when one segment of the
 * subtitles takes long or never comes. Here only picture and sound wait for each other. "I" is the type "text".
 */
const playerWithoutWaitForSubtitles = patchPackage(
  'player-without-wait-for-subtitles',
  /shaka-player\/dist\/shaka-player\.ui-es2021\.js$/,
  /gn\(n\)(?=\|\|n\.stream\.isAudioMuxedInVideo\)continue;)/,
  'n.type===I',
)

/**
 * The engine may use modules of main/ that can do without the main process. Lint sees one file at
 * a time, so only the whole graph can tell whether they do.
 */
const engineWithoutElectron: Plugin = {
  name: 'engine-without-electron',
  buildEnd() {
    const chains = new Map([[normalizePath(fromRoot(ENGINE_ENTRY)), ENGINE_ENTRY]])
    for (const [id, chain] of chains) {
      const { importedIds = [], dynamicallyImportedIds = [] } = this.getModuleInfo(id) ?? {}
      for (const imported of [...importedIds, ...dynamicallyImportedIds]) {
        if (imported === 'electron') {
          this.error(`The engine has no 'electron'. Split off what it needs of: ${chain}`)
        }
        if (!chains.has(imported)) {
          chains.set(imported, `${chain} > ${relative(projectRoot, imported)}`)
        }
      }
    }
  },
}

/** A page's document and entry start that page when they load, so no other page may load them. */
const isSharedByPages = (id: string) => !/renderer[\\/]\w+[\\/]index\.(?:html|tsx)/.test(id)

/** A test of a module's place in the project, since the folders above it can have any name. */
const isAt = (place: RegExp) => (id: string) => place.test(relative(projectRoot, id))

/**
 * Each file costs a window a request, so what many screens share comes in a few large ones. Left to
 * itself, the bundler writes a file for each set of screens that share something, and a window loads
 * up to 90. A module belongs to the first group that takes it, and brings its own imports along.
 *
 * F1 TV's players must need nothing of "home" and the groups below it. `minShareCount` counts the screens'
 * families and other parts that load on demand.
 */
const SHARED_FILES = [
  { name: 'common', tags: ['$initial' as const], test: isSharedByPages },
  {
    name: 'basics',
    test: isAt(/^shared[\\/](?!liveTiming|telemetry|teamLogos)|[\\/]kit[\\/]\w+\.ts$/),
    minShareCount: 2,
  },
  // The main window's first screens, with the navigation and the dialogs that most others use too.
  { name: 'home', test: isAt(/main_window[\\/]screens\.ts$/) },
  {
    name: 'timing',
    test: isAt(/live-?timing|components[\\/](?:timing|drivers)/i),
    minShareCount: 4,
  },
  { name: 'fields', test: isAt(/@mui[\\/]material/), minShareCount: 10 },
  { name: 'icons', test: isAt(/@mui[\\/]icons-material/), minShareCount: 2 },
]

/** Replaces a text in a package's file, and fails the build when a newer version no longer has it. */
function patchPackage(name: string, file: RegExp, text: RegExp, replacement: string): Plugin {
  const transform: Plugin['transform'] = {
    filter: { id: file },
    handler(code, id) {
      const patched = code.replace(text, replacement)
      if (patched === code)
        this.error(`${id} no longer contains ${text}. Is the patch still needed?`)
      return { code: patched, map: null }
    },
  }
  // The development server bundles most packages beforehand, with these plugins only. It keeps the result until a
  // plugin's name changes, so the name holds the whole patch.
  const beforehand = { name: `${name} ${file} ${text} ${replacement}`, transform }
  return {
    name,
    enforce: 'pre',
    transform,
    config: () => ({ optimizeDeps: { rolldownOptions: { plugins: [beforehand] } } }),
  }
}

/** Builds everything that runs into `outDir`, which becomes a folder that either shell can start. */
export async function buildApp(outDir: string, { withoutPages = false } = {}): Promise<void> {
  // Test runners set this to "test", which would give React's slow development build.
  process.env.NODE_ENV = 'production'
  const builder = await createBuilder(buildConfig(outDir))
  if (!withoutPages) await rm(resolve(outDir, 'pages'), { recursive: true, force: true })
  await Promise.all(
    Object.values(builder.environments)
      .filter(({ name }) => !(withoutPages && PAGE_ENVIRONMENTS.includes(name)))
      .map((environment) => builder.build(environment)),
  )

  if (!withoutPages) {
    for (const [name, path] of Object.entries(ARTWORK_LICENSES)) {
      await cp(fromRoot(path), resolve(outDir, 'pages/licenses', name))
    }
  }
  for (const name of COPIED_PACKAGES) {
    const folder = `node_modules/${name}`
    await cp(fromRoot(folder), resolve(outDir, folder), { recursive: true })
  }

  const { name, productName, version, type } = manifest
  await writeFile(
    resolve(outDir, 'package.json'),
    JSON.stringify({ name, productName, version, type, main: 'main/main.js' }),
  )
}

export function buildConfig(outDir: string): InlineConfig {
  function scripts(folder: string, entries: Record<string, string>, format: 'es' | 'cjs') {
    const input = Object.fromEntries(
      Object.entries(entries).map(([name, path]) => [name, fromRoot(path)]),
    )
    return {
      consumer: 'server',
      // Packages are bundled: one file loads much faster than hundreds.
      resolve: { noExternal: true, external: ['electron', ...COPIED_PACKAGES] },
      build: {
        outDir: resolve(outDir, folder),
        emptyOutDir: true,
        sourcemap: true,
        target: 'node24',
        emitAssets: true,
        rolldownOptions: {
          input,
          output: {
            format,
            entryFileNames: format === 'es' ? '[name].js' : '[name].cjs',
            // In a file of its own, the module that main.ts imports first also runs before all others.
            codeSplitting: { groups: [{ name: 'first', test: /dataFolderSwitch\.ts$/ }] },
          },
        },
      },
    } satisfies EnvironmentOptions
  }

  /** A page for other browsers. It shares no script with the windows, so they load nothing of it. */
  function outsidePage(name: string, target: string) {
    return {
      consumer: 'client',
      build: {
        outDir: resolve(outDir, 'pages'),
        emptyOutDir: false,
        target,
        chunkSizeWarningLimit: 1500,
        rolldownOptions: {
          // The explorer's package carries a hint for a compiler that we don't use.
          onLog: (level, log, report) => {
            if (log.code !== 'MODULE_LEVEL_DIRECTIVE') report(level, log)
          },
          input: { [name]: fromRoot(`renderer/${name}/index.html`) },
          output: { entryFileNames: '[name]/index.js' },
        },
      },
    } satisfies EnvironmentOptions
  }

  return {
    configFile: false,
    root: fromRoot('renderer'),
    publicDir: false,
    logLevel: 'warn',
    plugins: [
      react(),
      selfContainedHubClient,
      playerStylesWithoutFont,
      playerWithRetriedPlaylists,
      playerWithUpdatesAfterClearing,
      playerWithSingleUpdates,
      playerWithoutWaitForSubtitles,
      engineWithoutElectron,
      licensesByEnvironment,
    ],
    builder: {},
    environments: {
      client: {
        build: {
          outDir: resolve(outDir, 'pages'),
          emptyOutDir: false,
          target: 'esnext',
          chunkSizeWarningLimit: 1500,
          rolldownOptions: {
            input: {
              main_window: fromRoot('renderer/main_window/index.html'),
              capture: fromRoot('renderer/capture/index.html'),
            },
            output: {
              entryFileNames: '[name]/index.js',
              // One character beyond Latin-1 would make each window hold the whole script at twice its size.
              charset: 'ascii',
              codeSplitting: { groups: SHARED_FILES },
            },
          },
        },
      },
      // Streaming programs embed browsers that are years old.
      overlay: outsidePage('stream_overlay', 'chrome103'),
      explorer: outsidePage('api_explorer', 'baseline-widely-available'),
      shell: {
        ...scripts(
          'shell',
          { launch: 'shell/launch.ts', electron: 'shell/electron.ts', utility: 'shell/utility.ts' },
          'es',
        ),
        define: { ELECTRON_METHODS: JSON.stringify(readElectronMethods()) },
      },
      shellPage: {
        consumer: 'client',
        build: {
          outDir: resolve(outDir, 'shell-page'),
          emptyOutDir: true,
          target: 'esnext',
          lib: {
            entry: fromRoot('shell/page/page.ts'),
            formats: ['cjs'],
            fileName: () => 'page.cjs',
          },
        },
      },
      // The embeds' page is served from a port of its own, so it shares no file with the other pages.
      embeds: {
        consumer: 'client',
        build: {
          outDir: resolve(outDir, 'embeds'),
          emptyOutDir: true,
          target: 'esnext',
          lib: {
            entry: fromRoot('renderer/embeds/page.ts'),
            name: 'embeds',
            formats: ['iife'],
            fileName: () => 'page.js',
          },
        },
      },
      // A script that runs before a page is one CommonJS file that loads nothing but `electron`.
      bridge: scripts('bridge', { bridge: 'renderer/bridge/preload.ts' }, 'cjs'),
      authWindow: scripts('authWindow', { preload: 'renderer/auth_window/preload.ts' }, 'cjs'),
      main: scripts('main', { main: 'main/main.ts', ltEngine: ENGINE_ENTRY }, 'es'),
    },
  }
}
