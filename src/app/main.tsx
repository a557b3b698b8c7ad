// Before all others: see there.
import './early/firstScreen'
import '@/ui/theme.css'
import { createRoot } from 'react-dom/client'
import { guardHistory } from '@/core/device/guardHistory'
import { isInApp, isInSocialApp } from '@/core/inApp'
import { logFailure } from '@/core/net/failures'
import { pause } from '@/core/pause'
import { captureInvite } from '@/core/session/referral'
import { prepareTelegram } from '@/core/session/telegram'
import { guardPresses } from '@/ui/aimedPresses'
import { App } from './App'
import { loadFirstScreen } from './AppRoutes'
import { ErrorBoundary } from './ErrorBoundary'

function showCrash(container: HTMLElement, error: unknown): void {
  const heading = document.createElement('h1')
  heading.textContent = '❌ Error Crítico al Iniciar'
  const details = document.createElement('pre')
  details.textContent = String(error)
  const advice = document.createElement('p')
  advice.textContent = 'Revisa la Console del navegador (F12) para más detalles.'
  container.replaceChildren(heading, details, advice)
}

/** Code that takes longer than this is waited for by the application's own spinner. */
const LONGEST_WAIT_MS = 1000

async function bootstrap(): Promise<void> {
  const container = document.getElementById('root')!
  captureInvite(new URLSearchParams(window.location.search))
  prepareTelegram()
  // Before the router, which would hear of each move first.
  guardHistory()
  guardPresses()
  const settled =
    isInApp() &&
    import('./inApp')
      .then(({ settleIn }) => settleIn())
      .catch((error: unknown) => logFailure('Aplicación:', error))
  // The shell's spinner is there already; one of React's would stay for 300 ms at least.
  await Promise.race([loadFirstScreen(), pause(LONGEST_WAIT_MS)])
  // A stranger who came by a link needs none of it before a press.
  if (!isInSocialApp()) await settled
  // Here before the first text is; any earlier it would share the line with the code.
  document.fonts.load('1rem Figtree').catch(() => undefined)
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

void bootstrap()
