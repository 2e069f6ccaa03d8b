/*
 * Receives troubleshooting reports over HTTP and keeps them in memory, grouped by the code in the
 * path. A request passes the JSON parser, then the checks of headers, code and body, and only then
 * is its report stored. Callers within the program read the reports back through getDiagnostics.
 */
import express from 'express'
import { JSON_TYPE, requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'

/** Takes troubleshooting reports. Every code of nine letters or digits counts as an open ticket. */
export async function startDiagnostics(frame: Frame) {
  const { origin, routes } = await frame.listen('diagnostics', { cors: true })
  const reportsByCode = new Map<string, Record<string, unknown>[]>()
  const getDiagnostics = (code: string) => reportsByCode.get(code) ?? []

  routes.post(
    '/api/v1/third-party/ravelton/troubleshooting/:code',
    express.json({ limit: '5mb' }),
    (request, response) => {
      requireHeaders(request, {
        'content-type': JSON_TYPE,
        'x-ravelton-arch': /^\w+$/,
        'x-ravelton-platform': /^(darwin|linux|win32)$/,
        'x-ravelton-version': /^\d+\.\d+\.\d+/,
      })
      const { code } = request.params
      // Either case is accepted, but the code is stored as written, so two spellings are two
      // tickets.
      if (!/^[a-z\d]{9}$/i.test(code))
        throw new Refusal(404, { message: 'No ticket has this code' })
      if (!request.body.diagnostics) throw new Refusal(400, { message: 'No diagnostics were sent' })

      // A new array each time leaves lists that were handed out before as they were.
      reportsByCode.set(code, [...getDiagnostics(code), request.body.diagnostics])
      response.status(201).json({ success: true })
    },
  )

  return {
    services: { diagnosticsBaseURL: `${origin}/` },
    calls: {
      /** The reports that arrived under a ticket's code, oldest first. */
      getDiagnostics,
    },
  }
}
