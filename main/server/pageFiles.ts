import { randomUUID } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import express, { type ErrorRequestHandler, type Response, type Router } from 'express'
import { SERVICES_VARIABLE, services } from '../../shared/services.ts'

/** Only the documents of our own windows have this place. */
const SERVICES_PLACE = '<!-- services -->'
const PLAIN_PATH = /^[\w/-]*(?:\.html)?$/
const FILES_ONLY = { index: false, redirect: false }
/** Their names change with their content, so a new window needn't ask again for each. */
const HASHED_FILES = { ...FILES_ONLY, immutable: true, maxAge: '1y' }

/** Serves the built pages under clean addresses: "/main_window" is that folder's "index.html". */
export function servePageFiles(directory: string): Router {
  return express
    .Router()
    .use(async ({ method, path }, response, next) => {
      const html = ['GET', 'HEAD'].includes(method) && (await readDocument(directory, path))
      if (!html) return next()
      response.type('html')
      if (html.includes(SERVICES_PLACE)) sendWindowDocument(html, response)
      else response.send(html)
    })
    .use('/assets', express.static(join(directory, 'assets'), HASHED_FILES))
    .use(express.static(directory, { ...FILES_ONLY, setHeaders: forbidScriptsOfDocuments }))
    .use(answerFailure)
}

/** An address in an unusual spelling, such as "index%2ehtml", finds a document's file without its policy. */
function forbidScriptsOfDocuments(response: Response, file: string): void {
  if (/\.html$/i.test(file)) response.set('Content-Security-Policy', "script-src 'none'")
}

// Express would answer with the stack trace, which names folders of this machine.
const answerFailure: ErrorRequestHandler = (error, _request, response, next) => {
  if (response.headersSent) next(error)
  else response.sendStatus(error.status ?? 500)
}

async function readDocument(directory: string, path: string): Promise<string | undefined> {
  // Without dots and escapes a path can't lead out of the folder.
  if (!PLAIN_PATH.test(path)) return undefined
  for (const name of extname(path) ? [path] : [`${path}.html`, `${path}/index.html`]) {
    const html = await readFile(join(directory, name), 'utf8').catch(() => undefined)
    if (html) return html
  }
  return undefined
}

/**
 * Scripts in our windows can reach the main process, so these alone may run: our files, the document's own scripts with
 * all that they import, and the usage tag. IndyCar's decoder is compiled from its schema, which counts as `eval`.
 */
function sendWindowDocument(html: string, response: Response): void {
  const nonce = randomUUID()
  const scripts = `'self' 'nonce-${nonce}' 'unsafe-eval' ${services.analyticsTagLoader}`
  response
    .set('Content-Security-Policy', `script-src ${scripts}; frame-src blob:`)
    .send(withServices(html).replaceAll('<script', `<script nonce="${nonce}"`))
}

/** Pages have no environment, so the document carries the addresses that this process was given. */
function withServices(html: string): string {
  const replacements = process.env[SERVICES_VARIABLE]
  if (!replacements) return html
  const literal = JSON.stringify(replacements).replaceAll('<', '\\u003c')
  return html.replace(
    SERVICES_PLACE,
    () => `<script>globalThis.${SERVICES_VARIABLE} = ${literal}</script>`,
  )
}
