import { useSyncExternalStore } from 'react'
import { useAuth } from '@/core/session/session'
import { tabUserId } from '@/core/session/storedSession'
import {
  completeAttempt,
  isBusy,
  openNames,
  readOpenAttempt,
  watchAttempts,
} from './outcomes/attempts'

/** The ids of the user's writes named `<start><id>` whose outcome nobody knows yet. */
export function useOpenWrites(start: string, isWanted: (id: string) => boolean): string[] {
  const { user } = useAuth()
  const ids = useSyncExternalStore(watchAttempts, () =>
    JSON.stringify(user ? openNames(start, user.id).filter(isWanted) : []),
  )
  return JSON.parse(ids) as string[]
}

/** This tab's user's operation of that name whose outcome isn't known yet, for use outside its screen. */
export function openOperation<Input>(name: string) {
  const key = `${name}:${tabUserId()}`
  const open = readOpenAttempt<Input>(key)
  return (
    open && {
      input: open.kept,
      isRunning: isBusy(key),
      settle: async (send: (input: Input, id: string) => Promise<unknown>) => {
        await send(open.kept, open.id)
        completeAttempt(key, open.id)
      },
    }
  )
}
