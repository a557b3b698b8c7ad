// Has to come first: the file says why.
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
import { openCardsFromAnywhere } from '@/ui/openCards'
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

/** If the first screen takes longer, the application starts without it and shows its spinner. */
const LONGEST_WAIT_MS = 1000

async function bootstrap(): Promise<void> {
  const container = document.getElementById('root')!
  captureInvite(new URLSearchParams(window.location.search))
  prepareTelegram()
  // Has to come before the router, which would otherwise notice each move first.
  guardHistory()
  guardPresses()
  openCardsFromAnywhere()
  const settled =
    isInApp() &&
    import('./inApp')
      .then(({ settleIn }) => settleIn())
      .catch((error: unknown) => logFailure('Aplicación:', error))
  // Until then the spinner of `index.html` shows: React's own would stay for at least 300 ms.
  await Promise.race([loadFirstScreen(), pause(LONGEST_WAIT_MS)])
  // A visitor who came by a link needs none of this before the first press.
  if (!isInSocialApp()) await settled
  // Loads the font right before the first text. Any earlier, it would slow down the code.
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
