import { readFileSync } from 'node:fs'
import type { Services } from '../shared/services.ts'

/** The user's own RV_SERVICES: JSON text, or the path of a file that holds it. */
export const ownServices: Partial<Services> = read(process.env.RV_SERVICES?.trim() || '{}')
delete process.env.RV_SERVICES

function read(value: string): Partial<Services> {
  try {
    return JSON.parse(value.startsWith('{') ? value : readFileSync(value, 'utf8'))
  } catch (error) {
    console.error(`RV_SERVICES can't be read: ${error}`)
    process.exit(1)
  }
}
