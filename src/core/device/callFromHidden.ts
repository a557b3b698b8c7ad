import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { isUnheard } from './inSight'

/** Events of one page within this time, such as two lines of a chat, send one notification. */
const ONE_CALL_MS = 5000
let last = { url: '', at: 0 }
const forgetLast = () => void (last.url = '')

/**
 * Sends a push notification to this page's own user while the page is hidden, or nobody is at its
 * computer. Without a `url` it leads back to this very page: at any other address, a browser would
 * open a second one.
 */
export function callFromHidden(
  user_id: string | null | undefined,
  body: string,
  url = window.location.pathname + window.location.search,
  /** A message that is read late may have sent its notification when it happened. */
  happenedAt = Date.now(),
): void {
  if (!user_id || !isUnheard()) return
  if (last.url === url && happenedAt - last.at < ONE_CALL_MS) return
  last = { url, at: Date.now() }
  // Once the page was looked at, the next event notifies again, however soon.
  document.addEventListener('visibilitychange', forgetLast, { once: true })
  const push = { user_id, title: 'TARVOQOR', body, url }
  http.post('/api/push/send', push, { __suppress403Toast: true }).catch((error: unknown) => {
    forgetLast()
    logFailure('Aviso sin enviar:', error)
  })
}
