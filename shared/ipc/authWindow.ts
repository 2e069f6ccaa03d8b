/**
 * Types a post without arguments, which the page sends without waiting for an answer.
 */
export enum AuthWindowChannel {
  CLOSE = 'auth-window:close',
}

export interface AuthWindowPosts {
  [AuthWindowChannel.CLOSE]: () => void
}
