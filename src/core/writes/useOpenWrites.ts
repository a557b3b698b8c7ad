import { useSyncExternalStore } from 'react'
import { useAuth } from '@/core/session/session'
import { openNames, watchAttempts } from './outcomes/attempts'

/** The ids of the user's writes named `<start><id>` whose outcome is unknown. */
export function useOpenWrites(start: string, isWanted: (id: string) => boolean): string[] {
  const { user } = useAuth()
  const ids = useSyncExternalStore(watchAttempts, () =>
    JSON.stringify(user ? openNames(start, user.id).filter(isWanted) : []),
  )
  return JSON.parse(ids) as string[]
}
