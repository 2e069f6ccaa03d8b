/** A query parameter of the window: the route's own, else that of the address before the "#". */
export function readAddressParameter(name: string): string | null {
  const { hash, search, origin } = window.location
  return (
    URL.parse(hash.slice(1), origin)?.searchParams.get(name) ??
    new URLSearchParams(search).get(name)
  )
}
