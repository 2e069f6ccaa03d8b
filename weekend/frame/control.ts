import express from 'express'
import { type Listener, Refusal } from './listen.ts'

/** Functions whose arguments and results are JSON. */
export type Calls = Readonly<Record<string, (...args: never[]) => unknown>>

/** The same functions, called over the control address. */
export type Remote<Local> = {
  readonly [Name in keyof Local]: Local[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Promise<Awaited<Result>>
    : never
}

/** A call is a POST to "/name" with the JSON list of its arguments. */
export function serveControl({ routes }: Listener, calls: Calls): void {
  routes.post('/:name', express.json({ limit: '20mb' }), async (request, response) => {
    const { name } = request.params
    const call = Object.hasOwn(calls, name) ? calls[name] : undefined
    if (!call) throw new Refusal(404, `The weekend has no call "${name}".`)
    if (!Array.isArray(request.body)) throw new Refusal(400, 'Send the arguments as a JSON list.')
    // JSON turns an argument that was left out into null.
    const args = request.body.map((argument) => argument ?? undefined) as never[]
    try {
      response.json({ result: await call(...args) })
    } catch (error) {
      throw new Refusal(500, String(error))
    }
  })
}

export function connectControl<Local>(controlAddress: string): Remote<Local> {
  const call = async (name: string, args: unknown[]) => {
    const response = await fetch(`${controlAddress}/${name}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(args),
    })
    if (!response.ok) throw new Error(`${name} failed: ${await response.text()}`)
    return (await response.json()).result
  }
  return new Proxy({} as Remote<Local>, {
    // With a `then`, the client would be taken for a promise wherever it is awaited.
    get: (_target, name) =>
      typeof name === 'string' && name !== 'then'
        ? (...args: unknown[]) => call(name, args)
        : undefined,
  })
}
