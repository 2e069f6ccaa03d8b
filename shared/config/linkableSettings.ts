import type { Config } from './config.ts'

/** Anybody can send a link, and a user who trusts its text confirms it. */
const REFUSED_TO_LINKS: ReadonlySet<string> = new Set<keyof Config>([
  // Their values run in sign-in pages, or are added to them, next to the user's password.
  'f1tvConsentRejectScript',
  'f1tvIdentityLoginInjectCSS',
  'f1tvIdentityLoginInjectScript',
  'indycarLoginInjectCSS',
  'indycarLoginInjectScript',
  // They choose who receives tokens, licence requests or diagnostics, and where updates come from.
  'authoritativeHostnames',
  'diagnosticsBaseURL',
  'f1rvAPIEndpoint',
  'f1tvOverridePaths',
  'openPlayerConfigOverrides',
  'streamTestServer',
  // It opens the local server, and so the players, to every web site.
  'f1rvAPIAllowAllOrigins',
  // It runs web pages without Chromium's sandbox.
  'forceNoSandboxOnLinux',
])

export function mayLinkSet(key: string): boolean {
  return !REFUSED_TO_LINKS.has(key)
}
