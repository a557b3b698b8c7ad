import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { wireRecord } from '@/core/kept'
import type { FailureText } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { toast } from '@/ui/overlays/toast'
import { alertFailure } from './alertFailure'

export interface GameWrite<Input, Answer, State, Key extends QueryKey> {
  /**
   * Names this kind of purchase or step. Only one of each name can be under way for a user, on any
   * screen.
   */
  name: string
  /**
   * The input is kept until the outcome is known. It holds everything that is sent, and nothing
   * that the write itself changes: a press with the same input first looks whether the last one has
   * arrived late.
   */
  send: (input: Input) => Promise<Answer>
  /**
   * The read that shows whether it happened. It is made before sending, and again after a lost
   * answer.
   */
  state: FetchQueryOptions<State, Error, State, Key>
  /**
   * Whether the write has happened though its answer was lost. It then counts as done, without an
   * answer.
   */
  hasHappened: (before: State, now: State, input: Input) => boolean
  /** For prices that rise with each level: only the price on the screen is paid. */
  priceIn?: (state: State, input: Input) => number
  /** The text when the back end sends none. */
  failure: FailureText
  onSuccess?: (answer: Answer | undefined, input: Input) => void
}

const NEW_PRICE = 'El precio cambió y no se cobró nada. Revísalo y vuelve a intentarlo.'

const isRefusal = (answer: unknown) =>
  (answer as { success?: boolean } | null | undefined)?.success === false

/**
 * A write that pays, forges, claims or sends in one of these games: a `useCheckedWrite` that says
 * its failure in the browser's own dialog and reads all balances again. Its button stays off until
 * the outcome is known.
 */
export function useGameWrite<Input, Answer, State, Key extends QueryKey>(
  write: GameWrite<Input, Answer, State, Key>,
) {
  const { name, send, state, hasHappened, priceIn, failure: fallback, onSuccess } = write
  // Wrapped in an object, as a write without an input may be open too.
  const { run, isRunning, open } = useCheckedWrite<{ input: Input }, { answer?: Answer }, State>({
    name: `game:${name}`,
    input: wireRecord({}),
    movesMoney: true,
    refreshes: [state.queryKey as never],
    async before({ input }) {
      const shown: State | undefined = appQueryClient.getQueryData(state.queryKey)
      const now = await readNow(state)
      // The last level may have been bought on another device.
      if (shown && priceIn?.(now, input) !== priceIn?.(shown, input)) throw new Error(NEW_PRICE)
      return now
    },
    send: async ({ input }) => ({ answer: await send(input) }),
    find: async ({ input }, before) =>
      hasHappened(before, await readNow(state), input) ? {} : null,
    onSuccess({ answer }, { input }) {
      if (!isRefusal(answer)) onSuccess?.(answer, input)
    },
    failure: null,
    onFailure: (failure, _, isOpen) =>
      isOpen
        ? toast('Aún no llegó respuesta. Comprobamos si se realizó: no hace falta repetirlo.')
        : alertFailure(failure, fallback),
    onMissing: () => alertFailure(undefined, fallback),
  })
  return {
    run: (input: Input) => run({ input }),
    isRunning: isRunning || open !== undefined,
  }
}
