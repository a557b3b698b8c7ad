import { useEffect } from 'react'
import { useAuth } from '@/core/session/session'

/** Guards lists that change by themselves, which they do only for a user: live events need a session. */
export function RestingRows(): null {
  const userId = useAuth().user?.id
  useEffect(() => {
    if (!userId) return
    const ending = new AbortController()
    void import('@/ui/lists/movedRows').then(
      ({ restMovedRows }) => ending.signal.aborted || restMovedRows(ending.signal),
      // The next page tries again.
      () => undefined,
    )
    return () => ending.abort()
  }, [userId])
  return null
}
