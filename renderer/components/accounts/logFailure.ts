/** Logs a failure that isn't shown, or that another window has already shown. */
export function logFailure(what: string) {
  return (error: unknown) => console.warn(`[accounts] ${what}`, error)
}
