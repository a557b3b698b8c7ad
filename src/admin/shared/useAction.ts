import { useSyncExternalStore } from 'react'
import { or, present, record, type Shape } from '@/core/kept'
import { type FailureText, isOutcomeUnknown, statusOf } from '@/core/net/failures'
import { appQueryClient, type ReadKey } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { sendNamed } from '@/core/writes/untoldWrites'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useOpenWrites } from '@/core/writes/useOpenWrites'
import { createListeners } from '@/ui/listeners'

interface Action<Input, Answer, Before> {
  /** The row or form that it acts on, such as `kyc:${id}`. It takes one action at a time. */
  on: string
  /** Tells the actions on the same row apart: "approve". */
  does: string
  /** A question before it begins. Most actions need none, or only for certain values. */
  question?: (input: Input) => string | undefined
  /** What an earlier release must have kept of the input of one that pays. */
  input?: Shape<Input>
  send: (input: Input) => Promise<Answer>
  /** The reads to refresh before the row takes another action. */
  refreshes: readonly [ReadKey, ...ReadKey[]]
  /** For `find`: reads what was there before. `...byNewRow(…)` gives both for a new row. */
  before?: (input: Input) => Promise<Before>
  known?: Shape<Before>
  /**
   * After a lost answer, reads whether the action has worked; returns a substitute for the answer, or
   * nothing. `{ untold }` is for actions that no read can check: the administrator is told so, and
   * `UntoldNotices` names it as `what`.
   */
  find:
    | ((input: Input, before: Before) => Promise<Answer | false | null | undefined>)
    | { untold: string; what: (input: Input) => string }
  success: string | ((answer: Answer, input: Input) => string)
  failure: FailureText
  onSuccess?: (answer: Answer, input: Input) => void
}

/** The rows and forms with a running action on this page. */
let held: readonly string[] = []
const { watch, tell } = createListeners()
function setHeld(next: readonly string[]): void {
  held = next
  tell()
}
function hold(subject: string): () => void {
  setHeld([...held, subject])
  return () => setHeld(held.filter((one) => one !== subject))
}

/** The `on` of all running actions. Their rows keep their places in a `useRowsInPlace`. */
export const useActionsUnderWay = () => useSyncExternalStore(watch, () => held)

/**
 * An administrator's action on a row or form, with an `ActionButton`. The row stays closed until the lists were
 * read again; after a lost answer, until a read has told the outcome.
 */
export function useAction<Input = void, Answer = unknown, Before = null>(
  action: Action<Input, Answer, Before>,
) {
  const { on, does, question, send, refreshes, before, find, success, failure, onSuccess } = action
  const name = `admin:${on}:`
  const isHeld = useSyncExternalStore(watch, () => held.includes(on))
  const isOpen = useOpenWrites(name, () => true).length > 0
  const { user } = useAuth()

  const readLists = () =>
    Promise.all(refreshes.map((queryKey) => appQueryClient.invalidateQueries({ queryKey })))

  // The input is wrapped, so that an open action without an input can be told from none.
  const write = useCheckedWrite<{ input: Input }, { answer: Answer }, Before>({
    name: name + does,
    refreshes: { nothingBecause: 'the lists are read before it ends' },
    input: record<{ input: Input }>({ input: action.input ?? or(present, undefined) }),
    before: before && (({ input }) => before(input)),
    known: action.known,
    send: async ({ input }) => {
      try {
        const answer = await (typeof find === 'function'
          ? send(input)
          : sendNamed({ on, what: find.what(input), userId: user?.id }, () => send(input)))
        await readLists()
        return { answer }
      } catch (error) {
        if (isOutcomeUnknown(error) && typeof find !== 'function') {
          throw new Error(find.untold, { cause: error })
        }
        // A colleague may have acted first, so the lists are read again.
        if (statusOf(error) && !isOutcomeUnknown(error)) await readLists()
        throw error
      }
    },
    find: async ({ input }, known) => {
      const answer = typeof find === 'function' && (await find(input, known))
      if (answer === false || answer === null || answer === undefined) return null
      await readLists()
      return { answer }
    },
    onMissing: typeof find === 'function' ? undefined : () => {},
    success:
      typeof success === 'string' ? success : ({ answer }, { input }) => success(answer, input),
    failure,
    onSuccess: ({ answer }, { input }) => onSuccess?.(answer, input),
  })

  return {
    /** Resolves to whether it worked, so it can be the `send` of a form. */
    run: async (input: Input): Promise<boolean> => {
      if (held.includes(on) || isOpen) return false
      const asked = question?.(input)
      if (asked && !window.confirm(asked)) return false
      const release = hold(on)
      return write.run({ input }).finally(release)
    },
    /** Whether this action is running, or its outcome is still unknown. */
    isRunning: write.isRunning || write.open !== undefined,
    /** Whether its row or form takes no action now. */
    isClosed: isHeld || isOpen,
    /** With `settle`, for an `OpenOutcome` above a form: `({ input }) => …`. */
    open: write.open,
    settle: write.settle,
    unreadable: write.unreadable,
    discard: write.discard,
  }
}
