import { isOutcomeUnknown } from '@/core/net/failures'
import { randomId } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { isBusy, openNames, readAttempt, whileBusy, writeAttempt } from './outcomes/attempts'
import { useOpenWrites } from './useOpenWrites'

const startOf = (on: string) => `untold:${on}`

/**
 * Sends a write that must not happen twice, has no id, and leaves nothing that a read could find.
 * If its answer is lost, `useUntoldWrites` names it to the user by `what`, until its answer comes,
 * or that of a later write with the same `what`.
 */
export async function sendNamed<Answer>(
  { on, what, userId }: { on: string; what: string; userId: string | undefined },
  send: () => Promise<Answer>,
): Promise<Answer> {
  const start = `${startOf(on)}:`
  const id = randomId()
  const key = `${start}${id}:${userId}`
  const attempt = { id, identity: '', kept: what, sentAt: Date.now(), isLasting: true }
  const name = () => writeAttempt(key, { ...attempt, state: 'unanswered' })
  // Stored before the call, because a page that is closed meanwhile runs no more code.
  name()
  try {
    const answer = await whileBusy(key, send)
    for (const one of openNames(start, String(userId))) {
      const named = `${start}${one}:${userId}`
      if (readAttempt(named)?.kept === what) writeAttempt(named, null)
    }
    return answer
  } catch (error) {
    // Stored again, because another tab may have ended it too early.
    if (isOutcomeUnknown(error)) name()
    else writeAttempt(key, null)
    throw error
  }
}

/** The user's writes whose answer never came. `on` may be the beginning that several rows share. */
export function useUntoldWrites(on: string) {
  const { user } = useAuth()
  const keyOf = (id: string) => `${startOf(on)}${id}:${user?.id}`
  const ids = useOpenWrites(startOf(on), (id) => !isBusy(keyOf(id)))
  const untold = ids.flatMap((id) => {
    const attempt = readAttempt<string>(keyOf(id))
    if (!attempt) return []
    const forget = () => writeAttempt(keyOf(id), null)
    return [{ id, what: attempt.kept, sentAt: attempt.sentAt, forget }]
  })
  return untold.toSorted((a, b) => a.sentAt - b.sentAt)
}
