import { Component, type ErrorInfo, type ReactNode } from 'react'
import { Button } from './Button'

export interface Crash {
  error: Error
  stack?: string | null
}

interface Props {
  /** Called as a function: a component goes in as `() => <Broken />`. */
  fallback: (crash: Crash) => ReactNode
  /** A new value gives the children another try. */
  resetKey?: unknown
  children: ReactNode
}

interface State {
  crash?: Crash
  resetKey?: unknown
}

/** Limits a rendering error to its children. */
export class Boundary extends Component<Props, State> {
  override state: State = {}

  static getDerivedStateFromError(error: Error): State {
    return { crash: { error } }
  }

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

/** Draws as a component, so that a boundary above it catches what `draw` throws. */
export const Drawn = <Data,>({ data, draw }: { data: Data; draw: (data: Data) => ReactNode }) =>
  draw(data)

/** Stands in a window whose content can't be shown. */
export const Broken = () => (
  <div role="alert" className="m-auto grid justify-items-center gap-2 px-4 pt-8 text-center">
    <h2 className="text-section">No pudimos mostrar esta ventana</h2>
    <p className="text-soft">Ciérrala para terminar lo que hacías, o recarga la página.</p>
    <Button onClick={() => window.location.reload()}>Recargar Página</Button>
  </div>
)
