import { Component, type ErrorInfo, type ReactNode } from 'react'
import { Button } from '@/ui/Button'

interface State {
  error?: Error
  stack?: string | null
}

const Trace = ({ label, text }: { label: string; text: string }) => (
  <div>
    <div className="mb-1 font-semibold">{label}</div>
    <pre className="max-h-60 overflow-auto rounded-field bg-raised p-3 text-note whitespace-pre-wrap">
      {text}
    </pre>
  </div>
)

/** The last resort of a rendering error: says what happened and offers to start again. */
export class ErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = {}

  static getDerivedStateFromError(error: Error): State {
    return { error }
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo): void {
    console.error('Error de la aplicación:', error, componentStack)
    this.setState({ stack: componentStack })
  }

  override render(): ReactNode {
    const { error, stack } = this.state
    if (!error) return this.props.children
    return (
      <main className="mx-auto grid max-w-2xl gap-4 p-6">
        <h1 className="text-title">❌ Error en la Aplicación</h1>
        <Trace label="Error:" text={String(error)} />
        <Trace label="Stack:" text={stack?.trim() ?? ''} />
        <Button onClick={() => window.location.reload()}>Recargar Página</Button>
      </main>
    )
  }
}
