import { Component, type ErrorInfo, type ReactNode } from 'react'

interface ErrorBoundaryProps {
  children?: ReactNode
  /** Null shows nothing. */
  fallback?: ReactNode
  onError?: (error: Error, errorInfo: ErrorInfo) => void
  /** After a failure, the children are tried again when one of these values changes. */
  resetKeys?: readonly unknown[]
}

interface ErrorBoundaryState {
  hasFailed: boolean
  resetKeys?: readonly unknown[]
}

/**
 * Contains a failure to render. Without `resetKeys` it never recovers. Unlike a new `key`, they
 * leave healthy children mounted.
 */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  override state: ErrorBoundaryState = { hasFailed: false }

  static getDerivedStateFromProps({ resetKeys }: ErrorBoundaryProps, state: ErrorBoundaryState) {
    const hasNewKey = resetKeys?.some((key, index) => !Object.is(key, state.resetKeys?.[index]))
    return hasNewKey ? { hasFailed: false, resetKeys } : null
  }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: Error, errorInfo: ErrorInfo): void {
    this.props.onError?.(error, errorInfo)
    console.error({ error, errorInfo })
  }

  override render(): ReactNode {
    const { children, fallback = 'Something went wrong' } = this.props
    return this.state.hasFailed ? fallback : children
  }
}
