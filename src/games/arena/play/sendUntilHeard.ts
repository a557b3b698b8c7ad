import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import { pause } from '@/core/pause'
import { tabUserId } from '@/core/session/storedSession'

const TRY_AGAIN_MS = 3000
/** The request took too long to arrive, or there were too many. */
const LATER = [408, 429]

/**
 * Sends something that was built or won until the back end has it, or throws its refusal. It goes
 * on when the screen closes. It resolves to undefined when the request had arrived, but its answer
 * was lost.
 */
export async function sendUntilHeard<Answer>({
  send,
  hasArrived,
  isRepeated = false,
  failure,
}: {
  send: () => Promise<Answer>
  /** Asked before each repetition, for something that must not count twice. */
  hasArrived?: () => Promise<boolean>
  /** An earlier visit may have sent it. */
  isRepeated?: boolean
  /** For the log. */
  failure: string
}): Promise<Answer | undefined> {
  const owner = tabUserId()
  let mayHaveArrived = isRepeated
  // Stops at a sign-out: nothing is sent in the name of the next user.
  while (tabUserId() === owner) {
    try {
      if (mayHaveArrived && (await hasArrived?.())) return undefined
      return await send()
    } catch (error) {
      logFailure(failure, error)
      if (!isOutcomeUnknown(error) && !LATER.includes(statusOf(error) ?? 0)) throw error
    }
    mayHaveArrived = true
    await pause(TRY_AGAIN_MS)
  }
  return undefined
}
