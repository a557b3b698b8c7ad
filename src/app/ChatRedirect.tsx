import { useEffect } from 'react'
import { CHAT_URL } from '@/core/settings'
import { PageSpinner } from '@/ui/Spinner'

/** Leads from the application to the separate chat site. */
export function ChatRedirect() {
  useEffect(() => {
    // Without a chat site, the web server would answer with this very page, again and again.
    if (CHAT_URL) window.location.assign(CHAT_URL)
  }, [])
  return (
    <main className="grid h-dvh place-content-center text-center">
      {CHAT_URL && <PageSpinner />}
      <p>{CHAT_URL ? 'Redirigiendo a TarvoQOR Chat...' : 'El chat no está disponible.'}</p>
    </main>
  )
}
