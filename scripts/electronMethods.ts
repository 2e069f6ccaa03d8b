import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { projectRoot } from './paths.ts'

/** The methods that Electron declares, by class, so that the shell can name those it lacks. */
export function readElectronMethods(): Record<string, string[]> {
  const declarations = readFileSync(
    resolve(projectRoot, 'node_modules/electron/electron.d.ts'),
    'utf8',
  )
  const classes = declarations.matchAll(/^ {2}(?:class|interface) (\w+).*?^ {2}\}/gms)
  const entries = classes.map(([body, name]) => {
    const methods = body.matchAll(/^ {4}(?!constructor)(\w+)\(/gm).map(([, method]) => method)
    return [name, [...new Set(methods)]] as const
  })
  return Object.fromEntries(entries.filter(([, methods]) => methods.length > 0))
}
