/*
 * Shows a fallback in place of children that fail to render, until `resetKey` changes. A crash
 * reaches the state twice: first as the bare error, so that the fallback can render at once, then
 * again with the component stack.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react'

export interface Crash {
  error: Error
  stack?: string | null
}

interface Props {
  fallback: (crash: Crash) => ReactNode
  /** When it changes, the children get another try. */
  resetKey?: unknown
  children: ReactNode
}

interface State {
  crash?: Crash
  resetKey?: unknown
}

/** Keeps a rendering error from taking down more than its children. */
export class Boundary extends Component<Props, State> {
  override state: State = {}

  static getDerivedStateFromError(error: Error): State {
    return { crash: { error } }
  }

  /**
   * React also calls this before the render that follows a crash. The key is unchanged then, so
   * null keeps the crash; a new key clears it and is stored for the next comparison.
   */
  static getDerivedStateFromProps({ resetKey }: Props, state: State): State | null {
    return resetKey === state.resetKey ? null : { crash: undefined, resetKey }
  }

  override componentDidCatch(error: Error, { componentStack: stack }: ErrorInfo): void {
    console.error('Error de la aplicación:', error, stack)
    this.setState({ crash: { error, stack } })
  }

  override render(): ReactNode {
    const { crash } = this.state
    return crash ? this.props.fallback(crash) : this.props.children
  }
}
