import '@/ui/theme.css'
import { createRoot } from 'react-dom/client'
import { writeStored } from '@/core/storage'
import { prepareTelegram } from '@/core/telegram'
import { App } from './App'
import { ErrorBoundary } from './ErrorBoundary'

/** The invite of a promoter waits in the storage until its reader registers. */
function keepInvite(): void {
  const invite = new URLSearchParams(window.location.search).get('ruvo')?.trim()
  if (invite) writeStored('ruvo_token', invite)
}

function showCrash(container: HTMLElement, error: unknown): void {
  const heading = document.createElement('h1')
  heading.textContent = '❌ Error Crítico al Iniciar'
  const details = document.createElement('pre')
  details.textContent = String(error)
  const advice = document.createElement('p')
  advice.textContent = 'Revisa la Console del navegador (F12) para más detalles.'
  container.replaceChildren(heading, details, advice)
}

function bootstrap(): void {
  const container = document.getElementById('root')!
  keepInvite()
  prepareTelegram()
  try {
    createRoot(container).render(
      <ErrorBoundary>
        <App />
      </ErrorBoundary>,
    )
  } catch (error) {
    console.error('Error al iniciar:', error)
    showCrash(container, error)
  }
}

bootstrap()
