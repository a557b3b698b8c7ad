import { useRef } from 'react'
import { HttpFailure } from '@/core/net/failures'
import { useReconnection } from '@/core/net/socket'

/**
 * Gives a signal for a move that must not wait on a dead connection: there it neither arrives nor
 * fails, while the turn runs out. When the connection is back, the signal ends the call as
 * unanswered.
 */
export function useLineSignal(): () => AbortSignal {
  const line = useRef(new AbortController())
  useReconnection(() => {
    line.current.abort(new HttpFailure('POST', 'a dead line'))
    line.current = new AbortController()
  })
  return () => line.current.signal
}
