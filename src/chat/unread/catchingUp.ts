import { useEffect, useEffectEvent } from 'react'
import { logFailure } from '@/core/net/failures'
import { useSocket } from '@/core/net/socket'
import { whenIdle } from '@/core/screens/whenIdle'

export const logMissed = (error: unknown) => logFailure('Mensajes nuevos:', error)

/** Most people never write to a store, and their first page is lighter without this. */
export const news = () => import('./news')

/** By then there may be no connection at all, as some networks refuse it. */
const CONNECTS_MS = 10_000

/** With each connection, since nobody has listened until then. */
export function useCatchingUp(catchUp: () => Promise<void>): void {
  const { connected } = useSocket()
  const start = useEffectEvent(() => void catchUp().catch(logMissed))
  useEffect(() => {
    if (connected) return whenIdle(() => start())
    const timer = setTimeout(() => start(), CONNECTS_MS)
    return () => clearTimeout(timer)
  }, [connected])
}
