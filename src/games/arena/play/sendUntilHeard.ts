import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import { pause } from '@/core/pause'
import { tabUserId } from '@/core/session/storedSession'

const TRY_AGAIN_MS = 3000
/** It took too long to arrive, or came too often. */
const LATER = [408, 429]

/**
 * Sends what somebody has built or won until the back end has it, or throws its refusal. It outlasts
 * the screen that sent it. Nothing comes back when it had arrived though its answer got lost.
 */
export async function sendUntilHeard<Answer>({
  send,
  hasArrived,
  isRepeated = false,
  failure,
}: {
  send: () => Promise<Answer>
  /** Asked before each repetition of what would count twice. */
  hasArrived?: () => Promise<boolean>
  /** An earlier visit may have sent it. */
  isRepeated?: boolean
  /** For the console. */
  failure: string
}): Promise<Answer | undefined> {
  const owner = tabUserId()
  let mayHaveArrived = isRepeated
  // Nothing goes out in the name of the next one at this phone.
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
