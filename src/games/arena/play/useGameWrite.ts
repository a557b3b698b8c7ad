import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { type FailureText, isOutcomeUnknown } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { alertFailure } from './alertFailure'

interface GameWrite<Input, Answer, State, Key extends QueryKey> {
  send: (input: Input) => Promise<Answer>
  /** What shows whether it happened, read again after a lost answer and before the next press. */
  state: FetchQueryOptions<State, Error, State, Key>
  /** Tells that it did, though its answer got lost: it then counts as done, without an answer. */
  hasHappened?: (before: State, now: State, input: Input) => boolean
  /** Said when the back end gives no words. */
  failure: FailureText
  onSuccess?: (answer: Answer | undefined, input: Input) => void
}

const READ_AGAIN_MS = 3000
const NOT_DONE = Symbol('not done')

/** Without a connection the read is tried until there is one. */
async function readAtLast<State, Key extends QueryKey>(
  state: FetchQueryOptions<State, Error, State, Key>,
): Promise<State> {
  try {
    return await readNow(state)
  } catch (failure) {
    if (!isOutcomeUnknown(failure)) throw failure
    await new Promise((resolve) => setTimeout(resolve, READ_AGAIN_MS))
    return readAtLast(state)
  }
}

/**
 * A press that pays, forges, claims or sends in one of these games. It takes no second press while
 * it runs, says a failure in the browser's own dialog, and leaves every balance fresh.
 */
export function useGameWrite<Input, Answer, State, Key extends QueryKey>(
  write: GameWrite<Input, Answer, State, Key>,
) {
  const { state, failure: fallback } = write

  const send = async (input: Input): Promise<Answer | undefined | typeof NOT_DONE> => {
    const before = appQueryClient.getQueryData<State>(state.queryKey)
    try {
      const answer = await write.send(input)
      const { success } = (answer ?? {}) as { success?: boolean }
      return success === false ? NOT_DONE : answer
    } catch (failure) {
      if (!isOutcomeUnknown(failure)) throw failure
      const now = await readAtLast(state)
      if (before === undefined || !write.hasHappened?.(before, now, input)) throw failure
      return undefined
    }
  }

  return useWrite<Input, Answer | undefined | typeof NOT_DONE>({
    send,
    movesMoney: true,
    refreshes: [state.queryKey as never],
    failure: null,
    onSuccess: (answer, input) => answer !== NOT_DONE && write.onSuccess?.(answer, input),
    onFailure: (failure) => alertFailure(failure, fallback),
  })
}
