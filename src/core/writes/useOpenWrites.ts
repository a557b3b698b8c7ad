import { useSyncExternalStore } from 'react'
import { useAuth } from '@/core/session/session'
import { tabUserId } from '@/core/session/storedSession'
import { openNames, readOpenAttempt, watchAttempts } from './outcomes/attempts'

/** The ids of the user's writes named `<start><id>` whose outcome nobody knows yet. */
export function useOpenWrites(start: string, isWanted: (id: string) => boolean): string[] {
  const { user } = useAuth()
  const ids = useSyncExternalStore(watchAttempts, () =>
    JSON.stringify(user ? openNames(start, user.id).filter(isWanted) : []),
  )
  return JSON.parse(ids) as string[]
}

/** Whether the outcome of this tab's user's write of that name isn't known yet. */
export const isOpenWrite = (name: string): boolean =>
  readOpenAttempt(`${name}:${tabUserId()}`) !== null
