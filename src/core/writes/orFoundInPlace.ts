import { isOutcomeUnknown } from '@/core/net/failures'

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
