// Both tables map the SPKI SHA-256 of a certificate to its common name. They are data of each
// release, and this source comes with none.

/** Keys of compromised certificate authorities. They block everywhere, without exemption. */
export const BUILTIN_BLOCKED_SPKI_SHA256: ReadonlyMap<string, string> = new Map()

/** The public roots of the maker's API certificates. No setting removes them from a trusted list. */
export const PROTECTED_ROOT_SPKI_SHA256: ReadonlyMap<string, string> = new Map()
