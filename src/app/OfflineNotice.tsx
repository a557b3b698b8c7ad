import { WifiOff } from 'lucide-react'
import { useSyncExternalStore } from 'react'

function subscribe(onChange: () => void): () => void {
  window.addEventListener('online', onChange)
  window.addEventListener('offline', onChange)
  return () => {
    window.removeEventListener('online', onChange)
    window.removeEventListener('offline', onChange)
  }
}

/** Tells why nothing moves while there is no network. */
export function OfflineNotice() {
  const isOnline = useSyncExternalStore(subscribe, () => navigator.onLine)
  return (
    <div
      role="status"
      className="pointer-events-none fixed inset-x-0 top-[calc(var(--bar-top)+0.5rem)] z-30 flex justify-center"
    >
      {!isOnline && (
        <span className="flex animate-appear items-center gap-2 rounded-full bg-veil/90 px-4 py-2 text-note font-semibold text-white">
          <WifiOff className="size-4" /> Sin conexión. Seguimos cuando vuelva.
        </span>
      )}
    </div>
  )
}
