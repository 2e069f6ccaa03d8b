type Switches = Record<string, string>

const ALWAYS: Switches = {
  'remote-debugging-pipe': '',
  'enable-unsafe-extension-debugging': '',
  'no-startup-window': '',
  'no-first-run': '',
  'no-default-browser-check': '',
  // Hides the bars that warn of switches and missing keys.
  'test-type': '',
  'password-store': 'basic',
  'use-mock-keychain': '',
  'disable-background-networking': '',
  'disable-component-update': '',
  'disable-component-extensions-with-background-pages': '',
  'disable-default-apps': '',
  'disable-sync': '',
  'disable-hang-monitor': '',
  'hide-crash-restore-bubble': '',
  'disable-background-timer-throttling': '',
  'disable-backgrounding-occluded-windows': '',
  'disable-renderer-backgrounding': '',
  'autoplay-policy': 'no-user-gesture-required',
}

const DISABLED_FEATURES = [
  'Translate',
  'MediaRouter',
  'OptimizationHints',
  // A page brought back from that cache would keep a bridge whose ports have closed.
  'BackForwardCache',
  // Modules fetched that way never get their cached code, so each window would compile them anew.
  'BackgroundResourceFetch',
]

/** Chromium's arguments: the application's switches with those that the shell depends on. */
export function chromiumArguments(
  applicationSwitches: Switches,
  options: { profileFolder: string; userAgent: string; isHeadless: boolean },
): string[] {
  const switches: Switches = {
    ...(options.isHeadless && { 'screen-info': '{1920x1080}' }),
    // Under the debugging protocol, each function on the stack of a new error would be parsed again.
    'js-flags': '--no-enable-lazy-source-positions',
    ...applicationSwitches,
    ...ALWAYS,
    ...(options.isHeadless && { headless: 'new' }),
    ...(options.userAgent && { 'user-agent': options.userAgent }),
    // Chromium refuses to run as root with its sandbox.
    ...(process.getuid?.() === 0 && { 'no-sandbox': '' }),
    'user-data-dir': options.profileFolder,
    'disable-features': [...DISABLED_FEATURES, applicationSwitches['disable-features']]
      .filter(Boolean)
      .join(),
  }
  return Object.entries(switches).map(([name, value]) => `--${name}${value && `=${value}`}`)
}
