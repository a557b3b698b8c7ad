import { useEffect, useEffectEvent } from 'react'
import { logFailure } from '@/core/net/failures'
import { useSocket } from '@/core/net/socket'
import { whenIdle } from '@/core/screens/whenIdle'

export const logMissed = (error: unknown) => logFailure('Mensajes nuevos:', error)

/** Loaded on demand, because most people never write to a store. */
export const loadCatchUp = () => import('./catchUp')

/** After this time it begins without a connection: some networks refuse it. */
const CONNECTS_MS = 10_000

/** Calls `catchUp` at each new connection, because nothing was heard until then. */
export function useCatchingUp(catchUp: () => Promise<void>): void {
  const { connected } = useSocket()
  const start = useEffectEvent(() => void catchUp().catch(logMissed))
  useEffect(() => {
    if (connected) return whenIdle(() => start())
    const timer = setTimeout(() => start(), CONNECTS_MS)
    return () => clearTimeout(timer)
  }, [connected])
}
