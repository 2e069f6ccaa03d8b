/*
 * Callers share one cached answer, which SWR doesn't refetch on focus or reconnect.
 */
import useSWRImmutable from 'swr/immutable'

export function useAppVersion() {
  return useSWRImmutable('appVersion', () => window.f1rv.appInfo.getAppVersion())
}
