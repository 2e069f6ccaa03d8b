/** The ways in which the archive says no; spread one into a fault of the type "refuse". */
export const ARCHIVE_REFUSALS = {
  /** No token, or one that isn't accepted. */
  signIn: { status: 401, body: 'Unauthorized' },
  /** From the network in front of the archive, for an address that it doesn't like. */
  blocked: {
    status: 403,
    body: '<html><h1>403 ERROR</h1><h2>The request could not be satisfied.</h2>Request blocked.</html>',
  },
  /** From the storage, for a session whose files aren't published. */
  accessDenied: { status: 403, body: storageError('AccessDenied', 'Access Denied') },
  notFound: { status: 404, body: storageError('NoSuchKey', 'The specified key does not exist.') },
} as const

function storageError(code: string, message: string): string {
  return `<?xml version="1.0" encoding="UTF-8"?>\n<Error><Code>${code}</Code><Message>${message}</Message></Error>`
}
