import { WifiOff } from 'lucide-react'
import { useSyncExternalStore } from 'react'
import { useSocket } from '@/core/net/socket'
import { useSettled } from '@/core/screens/useSettled'

function subscribe(onChange: () => void): () => void {
  window.addEventListener('online', onChange)
  window.addEventListener('offline', onChange)
  return () => {
    window.removeEventListener('online', onChange)
    window.removeEventListener('offline', onChange)
  }
}

/** A shorter loss of the connection isn't mentioned. */
const BRIEF_LOSS_MS = 2000

/** Says why nothing moves while there is no network, or no live connection. */
export function OfflineNotice() {
  const isOnline = useSyncExternalStore(subscribe, () => navigator.onLine)
  const { isLost } = useSocket()
  const isReconnecting = useSettled(isLost, BRIEF_LOSS_MS) && isLost
  return (
    <div
      role="status"
      // It lies on the header's lower edge, where no buttons begin; a window that covers the page
      // keeps its top edge free for it. Game rooms show a notice of their own.
      className="in-data-night:hidden pointer-events-none fixed inset-x-0 top-[max(0.25rem,var(--bar-top)-0.625rem)] z-30 flex justify-center print:hidden [body:has(>*>[data-covers-page])_&]:top-1"
    >
      {!isOnline && (
        <span
          data-offline
          className="flex animate-appear items-center gap-2 rounded-full bg-veil/90 px-3 py-px text-note font-semibold text-white"
        >
          <WifiOff className="size-3.5" /> Sin conexión. Seguimos cuando vuelva.
        </span>
      )}
      {isOnline && isReconnecting && (
        <span
          data-offline
          className="flex animate-appear items-center gap-2 rounded-full border border-line bg-panel px-3 text-note text-soft"
        >
          <span className="size-2 animate-pulse rounded-full bg-coin" /> Reconectando…
        </span>
      )}
    </div>
  )
}
