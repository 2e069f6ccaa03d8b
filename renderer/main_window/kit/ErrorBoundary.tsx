import { Component, type ErrorInfo, type ReactNode } from 'react'

interface ErrorBoundaryProps {
  children?: ReactNode
  /** Null shows nothing. */
  fallback?: ReactNode
  onError?: (error: Error, errorInfo: ErrorInfo) => void
}

/** Contains a failure to render. It never recovers: give it a new key to try again. */
export class ErrorBoundary extends Component<ErrorBoundaryProps> {
  override state = { hasFailed: false }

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
