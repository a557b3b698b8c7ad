import { tabUserId } from '@/core/session/storedSession'
import { completeAttempt, isBusy, readOpenAttempt } from './outcomes/attempts'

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
