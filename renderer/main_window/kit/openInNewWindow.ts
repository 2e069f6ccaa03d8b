/** The main process chooses the kind of window by the route. */
export function openInNewWindow(route: string): void {
  window.open(`#${route}`, '_blank')
}
