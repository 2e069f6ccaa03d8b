/** The names of the methods that Electron declares, by class. The build fills it in. */
declare const ELECTRON_METHODS: Readonly<Record<string, readonly string[]>>

const said = new Set<string>()

/** Tells the log, once in a run, of something that this machine or a plain Chromium can't do. */
export function sayOnce(limit: string): void {
  if (said.has(limit)) return
  said.add(limit)
  console.info(`[shell] ${limit}`)
}

export function notImplemented(name: string): Error {
  return new Error(`shell: ${name} is not implemented`)
}

/** Makes each method that Electron's class has and `target` lacks fail with its name. */
export function nameMissingCalls(className: string, target: object): void {
  for (const method of ELECTRON_METHODS[className] ?? []) {
    if (method in target) continue
    Object.defineProperty(target, method, {
      writable: true,
      value() {
        throw notImplemented(`${className}.${method}`)
      },
    })
  }
}
