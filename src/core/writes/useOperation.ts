import { useEffect, useEffectEvent } from 'react'
import { present, or } from '@/core/kept'
import { isOutcomeUnknown, statusOf, wasTurnedAway } from '@/core/net/failures'
import {
  type Attempt,
  beginAttempt,
  completeAttempt,
  readAttempt,
  updateAttempt,
  watchCompletions,
  writeAttempt,
} from './outcomes/attempts'
import { type NamedWrite, useAttempt } from './outcomes/useAttempt'

type Operation<Input, Answer> = NamedWrite<Input, Answer> & {
  /**
   * Sends the input under `id`. The input is kept as JSON, and has to be complete. `mayExist`: an
   * earlier sending got no answer.
   */
  send: (input: Input, id: string, mayExist: boolean) => Promise<Answer>
  /** What two inputs have in common if they are the same operation; by default the whole input. */
  identity?: (input: Input) => unknown
  /** Makes the id for a call whose ids have a form of their own; by default it is random. */
  newId?: (input: Input) => string
  /** Called when another tab has completed the operation, which this one may still offer. */
  onDoneElsewhere?: (input: Input) => void
}

/** The new state of an attempt after a failed sending. */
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
 * stays the same until the outcome is known, also after a reload.
 * While an attempt is open, `run` with another input first settles that one, by sending it again.
 * If it succeeds, `onSuccess` gets the earlier input, and the new one waits for another press.
 */
export function useOperation<Input, Answer = unknown>(operation: Operation<Input, Answer>) {
  const { send, newId, identity = (input: Input) => input, onDoneElsewhere, ...write } = operation
  const shape = write.input ?? present
  const { key, attempt, isRunning, error, readOpen, isFree, unreadable, discard, perform } =
    useAttempt<Input, Answer, Input>(write, shape)
  const identityOf = (input: Input) => JSON.stringify(identity(input))
  const hearDone = useEffectEvent((kept: unknown) => {
    const input = or(shape, undefined)(kept)
    if (input !== undefined) onDoneElsewhere?.(input)
  })
  useEffect(() => watchCompletions(key, (kept) => hearDone(kept)), [key])

  const sendAs = (identified: string, input: Input) =>
    perform(input, async () => {
      const wasOpen = readOpen() !== null
      const makeId = newId && (() => newId(input))
      const { id, mayExist } = beginAttempt(key, identified, input, makeId)
      try {
        const answer = await send(input, id, mayExist === true)
        completeAttempt(key, id)
        return answer
      } catch (failure) {
        updateAttempt(key, id, afterFailure(failure, wasOpen))
        throw failure
      }
    })

  /**
   * Sends the open attempt again, under its id. It keeps its identity, which an earlier release may
   * have made in another way.
   */
  const settle = async () => {
    const open = readOpen()
    return open?.kept !== undefined && sendAs(open.identity, open.kept)
  }

  /** Resolves to whether this input succeeded. */
  const run = async (input: Input): Promise<boolean> => {
    const identified = identityOf(input)
    const isAnother = readOpen()?.identity !== identified
    if (isAnother && ((await settle()) || !isFree())) return false
    return sendAs(identified, input)
  }

  return {
    run,
    isRunning,
    error,
    /** The input that was sent and may have succeeded. */
    open: isRunning ? undefined : attempt?.kept,
    settle,
    /** Whether the open attempt was sent again without a clear answer. */
    wasRetried: attempt?.mayExist === true && attempt.state !== 'sent',
    /** Whether the back end keeps failing at the open attempt. */
    isFailing: attempt?.state === 'failing',
    /**
     * Closes an open attempt, so that other inputs can be sent. The same input keeps its id: it may
     * have succeeded after all.
     */
    setAside: () =>
      attempt &&
      updateAttempt(key, attempt.id, { state: 'refused', kept: undefined, mayExist: true }),
    unreadable,
    discard,
    /** To be called when a dialog closes: after a plain refusal, the next try gets a new id. */
    leave: () => {
      const last = readAttempt(key)
      if (last?.state === 'refused' && !last.mayExist) writeAttempt(key, null)
    },
  }
}
