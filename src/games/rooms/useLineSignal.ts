import { useRef } from 'react'
import { HttpFailure } from '@/core/net/failures'
import { useReconnection } from '@/core/net/socket'

/**
 * What goes into a dead line neither arrives nor fails, while a turn runs out. A write that takes this signal as
 * it leaves counts as unanswered once the line is back.
 */
export function useLineSignal(): () => AbortSignal {
  const line = useRef(new AbortController())
  useReconnection(() => {
    line.current.abort(new HttpFailure('POST', 'a dead line'))
    line.current = new AbortController()
  })
  return () => line.current.signal
}
