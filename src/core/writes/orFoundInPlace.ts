import { type HttpFailure, isOutcomeUnknown } from '@/core/net/failures'

/**
 * For a `send` that sets something, so that a read can tell whether it arrived: when its answer
 * gets lost, what `find` finds stands in for it. Nothing found, or no read either: it failed.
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

/** A phone that slept meanwhile hears of it in the evening: a colleague may have changed it since. */
const STILL_WANTED_MS = 2 * 60_000

/**
 * The same without a read, for a `send` whose second time changes nothing: when its answer gets lost, it
 * goes once more. A switch that is said to have failed would else be pressed again, and turn back. What
 * travels whole is read within `send`, so that the second time brings nothing old.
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
