import { useSyncExternalStore } from 'react'
import { type FailureText, isOutcomeUnknown, statusOf } from '@/core/net/failures'
import { appQueryClient, type ReadKey } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { sendNamed } from '@/core/writes/untoldWrites'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useOpenWrites } from '@/core/writes/useOpenWrites'
import { createListeners } from '@/ui/listeners'

interface Action<Input, Answer, Before> {
  /** The one row or form that it acts on, such as `kyc:${id}`. It takes one action at a time. */
  on: string
  /** Tells it from the others on the same row: "approve". */
  does: string
  /** Asked before it begins. Most actions ask nothing, some only about certain values. */
  question?: (input: Input) => string | undefined
  send: (input: Input) => Promise<Answer>
  /** What is read again before the row takes another action. */
  refreshes: readonly [ReadKey, ...ReadKey[]]
  /** With `find`, what tells old from new; `...byNewRow(…)` gives both for a new row. */
  before?: (input: Input) => Promise<Before>
  /**
   * Reads after a lost answer whether it went through: what stands in for the answer, or nothing.
   * `{ untold }` is for what no read can tell, and says so to the administrator; `UntoldNotices`
   * goes on naming it as `what`.
   */
  find:
    | ((input: Input, before: Before) => Promise<Answer | false | null | undefined>)
    | { untold: string; what: (input: Input) => string }
  success: string | ((answer: Answer, input: Input) => string)
  failure: FailureText
  onSuccess?: (answer: Answer, input: Input) => void
}

/** The rows and forms whose action is under way on this page. */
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

/** Which of them, by their `on`: their rows keep their places in a `useRowsInPlace`. */
export const useActionsUnderWay = () => useSyncExternalStore(watch, () => held)

/**
 * What an administrator does to somebody or something. It runs once; its row or form stays closed
 * until the answer is there and the lists were read again, and after a lost answer until a read has
 * told whether it went through. `ActionButton` is its control.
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

  // In a record of its own, since an action without an input may be open as well.
  const write = useCheckedWrite<{ input: Input }, { answer: Answer }, Before>({
    name: name + does,
    refreshes: { nothingBecause: 'the lists are read before it ends' },
    before: before && (({ input }) => before(input)),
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
        // Somebody else may have been faster: the list shows what holds now.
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
    /** Resolves to whether it worked: the `send` of a form. */
    run: async (input: Input): Promise<boolean> => {
      if (held.includes(on) || isOpen) return false
      const asked = question?.(input)
      if (asked && !window.confirm(asked)) return false
      const release = hold(on)
      return write.run({ input }).finally(release)
    },
    /** This one is under way, or nobody knows yet how it ended. */
    isRunning: write.isRunning || write.open !== undefined,
    /** Its row or form takes no action now. */
    isClosed: isHeld || isOpen,
    /** With `settle` for an `OpenOutcome` above a form: `({ input }) => …`. */
    open: write.open,
    settle: write.settle,
  }
}
