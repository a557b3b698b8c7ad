import { type HttpFailure, isOutcomeUnknown } from '@/core/net/failures'

/**
 * For a `send` whose effect a read can find. If its answer is lost, the result of `find` replaces
 * it; if that finds nothing, or fails too, the write has failed.
 */
export async function orFoundInPlace<Answer>(
  sending: Promise<Answer>,
  find: () => Promise<Answer | false | null | undefined>,
  mayHaveArrived: (error: unknown) => boolean = isOutcomeUnknown,
): Promise<Answer> {
  try {
    return await sending
  } catch (error) {
    const found = mayHaveArrived(error) && (await find().catch(() => null))
    if (!found) throw error
    return found
  }
}

/** Later nothing is sent again: the phone may have slept, and a colleague have changed the same. */
const STILL_WANTED_MS = 2 * 60_000

/**
 * For a `send` that can run twice without harm. If its answer is lost, it is sent once more: a
 * switch that is reported as failed would be pressed again, and turn back. A record that is sent
 * whole is read within `send`, so that it is never an old one.
 */
export function orSentAgain<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const sentAt = Date.now()
  return send().catch((error: unknown) => {
    if (!isOutcomeUnknown(error) || Date.now() - sentAt > STILL_WANTED_MS) throw error
    return send().catch((second: HttpFailure) => {
      const wasDeleted = second.method === 'DELETE' && second.status === 404
      if (!wasDeleted) throw second
      return undefined as Answer
    })
  })
}
