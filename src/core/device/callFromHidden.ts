import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'

/** Calls whoever has this page behind another one, or the phone in a pocket: nothing that it says is heard. */
export function callFromHidden(user_id: string | undefined, body: string, url: string): void {
  if (!document.hidden || !user_id) return
  const push = { user_id, title: 'TARVOQOR', body, url }
  http
    .post('/api/push/send', push, { __suppress403Toast: true })
    .catch((error: unknown) => logFailure('Aviso sin enviar:', error))
}
