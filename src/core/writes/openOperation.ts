import { tabUserId } from '@/core/session/storedSession'
import {
  completeAttempt,
  isBusy,
  openKeys,
  readAttempt,
  readOpenAttempt,
  writeAttempt,
} from './outcomes/attempts'

/** The user's open operation of that name, for use outside its own screen. */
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

/**
 * Gives a colleague's open operation to this user: it keeps its id, so it can't happen twice. False
 * while this page is still sending it, or while the user has one of that name open already.
 */
export function takeOver<Input>(name: string, isMeant: (input: Input) => boolean): boolean {
  const own = `${name}:${tabUserId()}`
  const theirs = openKeys(`${name}:`).find(
    (key) => key !== own && isMeant(readOpenAttempt<Input>(key)!.kept),
  )
  if (theirs === undefined) return true
  if (readOpenAttempt(own) || isBusy(theirs)) return false
  writeAttempt(own, readAttempt(theirs))
  writeAttempt(theirs, null)
  return true
}
