import { isOutcomeUnknown } from '@/core/net/failures'
import { randomId } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { isBusy, openNames, readAttempt, whileBusy, writeAttempt } from './outcomes/attempts'
import { useOpenWrites } from './useOpenWrites'

const startOf = (on: string) => `untold:${on}`

/**
 * For what must not happen twice, carries no id and leaves nothing that a read could find: all that
 * helps is to name it until somebody has read that. `useUntoldWrites` has it as `what` until its
 * answer is there, or that of a later one with the same `what`.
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
  // Before it leaves, since nothing runs any more in a page that is closed meanwhile.
  name()
  try {
    const answer = await whileBusy(key, send)
    for (const one of openNames(start, String(userId))) {
      const named = `${start}${one}:${userId}`
      if (readAttempt(named)?.kept === what) writeAttempt(named, null)
    }
    return answer
  } catch (error) {
    // Again, since another tab may have ended it too early.
    if (isOutcomeUnknown(error)) name()
    else writeAttempt(key, null)
    throw error
  }
}

/** The user's own whose answer never came. `on` may be the start that several rows share. */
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
