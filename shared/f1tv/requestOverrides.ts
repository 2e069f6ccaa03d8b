import type { Config } from '../config/config.ts'

type Value = string | number | boolean

/** Changes to one request. They win over the configured ones. */
export interface ContentRequestOptions {
  readonly headers?: Readonly<Record<string, string>>
  /** Null leaves a parameter out. */
  readonly query?: Readonly<Record<string, Value | null | undefined>>
  /** Values for the ":name" places of the path. */
  readonly params?: Readonly<Record<string, Value>>
}

export interface RequestOverrides extends Required<ContentRequestOptions> {
  readonly overridePath: string
}

/** The changes to the requests of one path template: those for "all", its own, then the caller's. */
export function resolveOverrides(
  config: Config,
  key: string,
  opts: ContentRequestOptions = {},
): RequestOverrides {
  const { f1tvOverrideHeaders, f1tvOverrideQuery, f1tvOverrideParams, f1tvOverridePaths } = config
  return {
    headers: { ...f1tvOverrideHeaders?.all, ...f1tvOverrideHeaders?.[key], ...opts.headers },
    query: { ...f1tvOverrideQuery?.all, ...f1tvOverrideQuery?.[key], ...opts.query },
    params: { ...f1tvOverrideParams?.all, ...f1tvOverrideParams?.[key], ...opts.params },
    overridePath: f1tvOverridePaths?.[key] ?? key,
  }
}

/** `params` go into the path as they are. A `path` that is a whole address replaces `base`. */
export function buildUrl(
  base: string,
  path: string,
  params: RequestOverrides['params'],
  query: RequestOverrides['query'] = {},
): string {
  let filledPath = path
  for (const [name, value] of Object.entries(params)) {
    filledPath = filledPath.replace(`:${name}`, () => String(value))
  }
  const url = new URL(filledPath, base)
  for (const [name, value] of Object.entries(query)) {
    if (value !== null && value !== undefined) url.searchParams.set(name, String(value))
  }
  return url.href
}
