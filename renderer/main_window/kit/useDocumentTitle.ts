import { useEffect } from 'react'

/** The window's title while the calling screen is shown. */
export function useDocumentTitle(title: string): void {
  useEffect(() => {
    document.title = title
    return () => {
      document.title = 'Ravelton'
    }
  }, [title])
}
