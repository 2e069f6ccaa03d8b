/** A failure that a request may expect. Only the message reaches the page. */
export class IPCError extends Error {
  override readonly name = 'IPCError'
  readonly code: string

  constructor(message: string, code: string) {
    super(message)
    this.code = code
  }
}
