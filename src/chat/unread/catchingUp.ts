import { useEffect, useEffectEvent } from 'react'
import { logFailure } from '@/core/net/failures'
import { useReconnection } from '@/core/net/socket'
import { whenIdle } from '@/core/screens/whenIdle'

export const logMissed = (error: unknown) => logFailure('Mensajes nuevos:', error)

/** Most people never write to a store, and their first page is lighter without this. */
export const news = () => import('./news')

/** At the start, since nobody has listened until then, and whenever a lost connection is back. */
export function useCatchingUp(catchUp: () => Promise<void>): void {
  const start = useEffectEvent(() => void catchUp().catch(logMissed))
  useEffect(() => whenIdle(() => start()), [])
  useReconnection(() => void catchUp().catch(logMissed))
}
