/**
 * Recognises the application's links by their start, `://` included and case significant, so
 * `ravelton:` alone doesn't count.
 */
export const DEEP_LINK_SCHEMES = ['f1rv', 'ravelton', 'ravo'] as const

export function isDeepLink(text: string): boolean {
  return DEEP_LINK_SCHEMES.some((scheme) => text.startsWith(`${scheme}://`))
}

export function argvHasDeepLink(args: readonly string[]): boolean {
  return args.some(isDeepLink)
}
