/**
 * Works out the user agent and the Chrome version once, when the module loads, from whichever of
 * `process` and `navigator` the global object has. Where there is a platform the text is built
 * from it, otherwise the browser's own is taken.
 */
const scope = globalThis as {
  process?: { platform?: string; versions?: { chrome?: string } }
  navigator?: { userAgent?: string }
}

const SYSTEM_NAMES: Readonly<Record<string, string>> = {
  darwin: 'Macintosh; Intel Mac OS X 10_15_7',
  linux: 'X11; Linux x86_64',
}

/**
 * Has to stay above `defaultUserAgent`, whose initialiser already reads it through
 * `desktopUserAgent`.
 */
export const chromeVersion = scope.process?.versions?.chrome ?? ''

/** An ordinary desktop browser's, so that outside services treat Ravelton as one. */
export const defaultUserAgent = scope.process?.platform
  ? desktopUserAgent(scope.process.platform)
  : (scope.navigator?.userAgent ?? '')

function desktopUserAgent(platform: string): string {
  const system = SYSTEM_NAMES[platform] ?? 'Windows NT 10.0; Win64; x64'
  return `Mozilla/5.0 (${system}) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${chromeVersion} Safari/537.36`
}
