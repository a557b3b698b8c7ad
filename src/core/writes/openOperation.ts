import { tabUserId } from '@/core/session/storedSession'
import {
  completeAttempt,
  isBusy,
  openKeys,
  readAttempt,
  readOpenAttempt,
  writeAttempt,
} from './outcomes/attempts'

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

/**
 * Makes a colleague's open operation this user's own: sent again under its id, it happens once. False
 * while this page is still sending it, or another one of the name is open, since each person has one.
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
