import type { RequestHandler } from 'express'

/** A failure that a caller can expect, with the HTTP status to answer it with. */
export class APIError extends Error {
  override readonly name = 'APIError'
  readonly statusCode: number

  constructor(message: string, statusCode = 500) {
    super(message)
    this.statusCode = statusCode
  }
}

type Request<Params> = Parameters<RequestHandler<Params>>[0]

/** A route that answers with what `read` returns, without the copy that `response.json` makes. */
export function jsonRoute<Params>(
  read: (request: Request<Params>) => unknown,
): RequestHandler<Params> {
  return async (request, response) => {
    const body = JSON.stringify(await read(request))
    response.setHeader('content-type', 'application/json; charset=utf-8')
    response.end(body)
  }
}
