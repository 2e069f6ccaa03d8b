import type { Request } from 'express'
import { Refusal } from './listen.ts'

/** A text that a value must equal, or a pattern that it must match. */
type Expectations = Readonly<Record<string, string | RegExp>>

export const JSON_TYPE = /^application\/json\b/

/** Refuses the request, and says which header is wrong, unless all are as expected. */
export function requireHeaders(request: Request, expected: Expectations, status = 400): void {
  requireValues('header', (name) => request.get(name), expected, status)
}

/** The same for the fields of a query, a form or a JSON body. */
export function requireFields(fields: unknown, expected: Expectations, status = 400): void {
  requireValues('field', (name) => Object(fields)[name], expected, status)
}

function requireValues(
  kind: string,
  read: (name: string) => unknown,
  expected: Expectations,
  status: number,
): void {
  for (const [name, wanted] of Object.entries(expected)) {
    const value = read(name)
    const fits =
      typeof value === 'string' &&
      (typeof wanted === 'string' ? value === wanted : wanted.test(value))
    if (!fits) throw new Refusal(status, { error: `Missing or wrong ${kind} "${name}"` })
  }
}
