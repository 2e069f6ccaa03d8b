import { useNotifications } from './notifications.tsx'

/** The operation copies a text and confirms that, but only if there was one and it was copied. */
export function useCopy(): (text: string, confirmation?: string) => void {
  const { enqueue } = useNotifications()
  return (text, confirmation) => {
    if (!text) return
    window.f1rv.utils.copyToClipboard(text).then(
      () => confirmation && enqueue(confirmation, { variant: 'success' }),
      (error) => console.error("Couldn't copy to the clipboard", error),
    )
  }
}
