import { WifiOff } from 'lucide-react'
import { useSocket } from '@/core/net/socket'

/**
 * Says that the game on screen stands still because the connection is lost. `isSilent` says so
 * before the socket has noticed.
 */
export function LostSignal({ isSilent = false }: { isSilent?: boolean }) {
  const { isLost } = useSocket()
  if (!isLost && !isSilent) return null
  return (
    <p
      role="status"
      className="pointer-events-none fixed top-[calc(var(--bar-top)+0.5rem)] left-1/2 z-10 flex -translate-x-1/2 items-center gap-2 rounded-full border border-coin bg-panel px-4 py-2 text-note font-semibold whitespace-nowrap"
    >
      <WifiOff className="size-4 text-coin" /> Reconectando...
    </p>
  )
}
