import { type ReactNode, Suspense } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { Boundary, type Crash } from '@/ui/Boundary'
import { Button } from '@/ui/Button'

const WithoutDrafts = lazyPart(() => import('./WithoutDrafts').then((m) => m.WithoutDrafts))

const Trace = ({ label, text }: { label: string; text: string }) => (
  <div className="min-w-0">
    <div className="mb-1 font-semibold">{label}</div>
    <pre className="max-h-60 overflow-auto rounded-field bg-raised p-3 text-note whitespace-pre-wrap">
      {text}
    </pre>
  </div>
)

/** The places of an error, as `npm run where` reads them: "PosScreen-c5820f31.js:1:23456". */
const placesOf = (error: Error) => error?.stack?.match(/[\w.-]+:\d+:\d+/g)?.slice(0, 5)

function errorView({ error, stack }: Crash) {
  const places = placesOf(error)
  return (
    <div role="alert" className="mx-auto grid max-w-2xl gap-4 p-6">
      <h1 className="text-title">❌ Error en la Aplicación</h1>
      <Button onClick={() => window.location.reload()}>Recargar Página</Button>
      {/* An error without a place means that code didn't load, which no draft can cause. */}
      {places && (
        <Boundary fallback={() => null}>
          <Suspense>
            <WithoutDrafts />
          </Suspense>
        </Boundary>
      )}
      <Trace label="Error:" text={String(error)} />
      {places && <Trace label="Lugar:" text={places.join('\n')} />}
      <Trace label="Stack:" text={stack?.trim() ?? ''} />
    </div>
  )
}

/** Catches rendering errors below it, says what happened, and offers to start again. */
export const ErrorBoundary = (props: { resetKey?: unknown; children: ReactNode }) => (
  <Boundary fallback={errorView} {...props} />
)
