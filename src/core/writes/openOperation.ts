import { present, type Shape } from '@/core/kept'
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
export function openOperation<Input>(name: string, shape: Shape<Input>) {
  const key = `${name}:${tabUserId()}`
  const { id, kept: input } = readOpenAttempt(key, shape) ?? {}
  if (!id || input === undefined) return null
  return {
    input,
    isRunning: isBusy(key),
    settle: async (send: (input: Input, id: string) => Promise<unknown>) => {
      await send(input, id)
      completeAttempt(key, id)
    },
  }
}

/**
 * Gives a colleague's open operation to this user: it keeps its id, so it can't happen twice. False
 * while this page is still sending it, or while the user has one of that name open already.
 */
export function takeOver<Input>(name: string, isMeant: (input: Input) => boolean): boolean {
  const own = `${name}:${tabUserId()}`
  const theirs = openKeys(`${name}:`).find(
    (key) => key !== own && isMeant(readAttempt<Input>(key)!.kept!),
  )
  if (theirs === undefined) return true
  if (readOpenAttempt(own, present) || isBusy(theirs)) return false
  writeAttempt(own, readAttempt(theirs))
  writeAttempt(theirs, null)
  return true
}
