import { useCallback, useState } from 'react'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useCopy } from '../../main_window/kit/useCopy.ts'
import { useKeyToggle } from '../../main_window/kit/useKeyToggle.ts'
import { usePageKeys } from '../../main_window/kit/usePageKeys.ts'
import { type CheckProps, type CheckResults, formatReport, withResult } from './results.ts'

/**
 * Collects the results of a page's checks, and binds the keys c (copy the report), d (debug view)
 * and r (run again). The page gives `runNumber` to its list of checks as the React key.
 */
export function useCheckRun(copyConfirmation?: string) {
  const { config } = useConfig()
  const copy = useCopy()
  const [results, setResults] = useState<CheckResults>({})
  const [runNumber, setRunNumber] = useState(0)
  const showsDebugView = useKeyToggle('d', config.environment === 'development')

  const onStateChange = useCallback<CheckProps['onStateChange']>(
    (key, status, loading, details, meta) =>
      setResults((latest) => withResult(latest, key, { status, loading, details, meta })),
    [],
  )
  const copyReport = () => copy(formatReport(results), copyConfirmation)

  usePageKeys('c', copyReport)
  usePageKeys('r', () => setRunNumber((previous) => previous + 1))

  return { results, onStateChange, runNumber, showsDebugView, copyReport }
}
