import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { isUnheard } from './inSight'

/** A match that begins with one's own turn is one call, as are two lines of a chat. */
const ONE_CALL_MS = 5000
let last = { url: '', at: 0 }
const forgetLast = () => void (last.url = '')

/**
 * Calls whoever has this page behind another one, the phone in a pocket, or has left the computer: nothing
 * that it says is heard. Without a `url` they are called back to this very page: at any other address, a
 * browser would open a second one.
 */
export function callFromHidden(
  user_id: string | null | undefined,
  body: string,
  url = window.location.pathname + window.location.search,
  /** Of a message that is read late, as the line was dead, the event may have called already. */
  happenedAt = Date.now(),
): void {
  if (!user_id || !isUnheard()) return
  if (last.url === url && happenedAt - last.at < ONE_CALL_MS) return
  last = { url, at: Date.now() }
  // Whoever has come, moved and gone again within that time is called to their next turn.
  document.addEventListener('visibilitychange', forgetLast, { once: true })
  const push = { user_id, title: 'TARVOQOR', body, url }
  http.post('/api/push/send', push, { __suppress403Toast: true }).catch((error: unknown) => {
    forgetLast()
    logFailure('Aviso sin enviar:', error)
  })
}
