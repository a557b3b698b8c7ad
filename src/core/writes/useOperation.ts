import { useEffect, useEffectEvent } from 'react'
import { isOutcomeUnknown, statusOf, wasTurnedAway } from '@/core/net/failures'
import {
  type Attempt,
  beginAttempt,
  completeAttempt,
  readAttempt,
  readOpenAttempt,
  updateAttempt,
  watchCompletions,
  writeAttempt,
} from './outcomes/attempts'
import { type NamedWrite, useAttempt } from './outcomes/useAttempt'

type Operation<Input, Answer> = NamedWrite<Input, Answer> & {
  /**
   * Sends the input under `id`. The input is kept as JSON, and holds all that is sent. `mayExist`: an
   * earlier sending got no answer.
   */
  send: (input: Input, id: string, mayExist: boolean) => Promise<Answer>
  /** What makes two inputs the same operation; all of the input without it. */
  identity?: (input: Input) => unknown
  /** For a call whose ids have a form of their own; random without it. */
  newId?: (input: Input) => string
  /** Another tab has carried it out, while this one may still offer it. */
  onDoneElsewhere?: (input: Input) => void
}

/** What a failed sending makes of its attempt. */
function afterFailure(failure: unknown, wasOpen: boolean): Partial<Attempt> {
  const status = statusOf(failure) ?? 0
  if (wasOpen && (status >= 500 || status === 403)) return { state: 'failing' }
  if (isOutcomeUnknown(failure) || (wasOpen && wasTurnedAway(failure))) {
    return { state: 'unanswered' }
  }
  return { state: 'refused', kept: undefined }
}

/**
 * A write that the back end carries out once for each id: a transfer, an order, a sale. The id
 * stays from the first try until the outcome is known, over a closed dialog and a reload.
 *
 * While an attempt is open, `run` with another input settles that one first, by sending it again.
 * If it stands, `onSuccess` gets the earlier input and the new one is left for another press.
 */
export function useOperation<Input, Answer = unknown>(operation: Operation<Input, Answer>) {
  const { send, newId, identity = (input: Input) => input, onDoneElsewhere, ...write } = operation
  const { key, attempt, kept, isRunning, error, perform } = useAttempt<Input, Answer, Input>(write)
  const identityOf = (input: Input) => JSON.stringify(identity(input))
  const hearDone = useEffectEvent((input: Input) => onDoneElsewhere?.(input))
  useEffect(() => watchCompletions<Input>(key, (input) => hearDone(input)), [key])

  const sendOnce = (input: Input) =>
    perform(input, async () => {
      const wasOpen = readOpenAttempt(key) !== null
      const makeId = newId && (() => newId(input))
      const { id, mayExist } = beginAttempt(key, identityOf(input), input, makeId)
      try {
        const answer = await send(input, id, mayExist === true)
        completeAttempt(key, id)
        return answer
      } catch (failure) {
        updateAttempt(key, id, afterFailure(failure, wasOpen))
        throw failure
      }
    })

  /** Resolves to whether this input went through. */
  const run = async (input: Input): Promise<boolean> => {
    const earlier = readOpenAttempt<Input>(key)
    if (earlier && earlier.identity !== identityOf(input)) {
      const stands = await sendOnce(earlier.kept)
      if (stands || readOpenAttempt(key)) return false
    }
    return sendOnce(input)
  }

  return {
    run,
    isRunning,
    error,
    /** The input that was sent and may have gone through. */
    open: isRunning ? undefined : kept,
    /** Sends the open attempt again, under its id. */
    settle: async () => {
      const earlier = readOpenAttempt<Input>(key)
      return earlier !== null && sendOnce(earlier.kept)
    },
    /** The open attempt has been sent again, and is open still. */
    wasRetried: attempt?.mayExist === true && attempt.state !== 'sent',
    /** The back end keeps failing at the open attempt. */
    isFailing: attempt?.state === 'failing',
    /**
     * The way out of an open attempt: other inputs may go again. The same input keeps its id, since it
     * may stand after all.
     */
    setAside: () =>
      attempt &&
      updateAttempt(key, attempt.id, { state: 'refused', kept: undefined, mayExist: true }),
    /** Forgets the open attempt, for a person who has looked it up: the same again is another one. */
    discard: () => writeAttempt(key, null),
    /** For a closing dialog: after a plain refusal, the next try gets a new id. */
    leave: () => {
      const last = readAttempt(key)
      if (last?.state === 'refused' && !last.mayExist) writeAttempt(key, null)
    },
  }
}
