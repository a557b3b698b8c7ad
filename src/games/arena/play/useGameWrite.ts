import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import type { FailureText } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { toast } from '@/ui/overlays/toast'
import { alertFailure } from './alertFailure'

export interface GameWrite<Input, Answer, State, Key extends QueryKey> {
  /** Which purchase or step this is. Each person has one of a name under way, on any screen. */
  name: string
  /**
   * The input is kept until the outcome is known, so it holds all that is sent, and nothing that
   * changes with it: a press with the same one looks first whether the last has arrived late.
   */
  send: (input: Input) => Promise<Answer>
  /** What shows whether it happened: read before it is sent, and again after a lost answer. */
  state: FetchQueryOptions<State, Error, State, Key>
  /** Tells that it did, though its answer got lost: it then counts as done, without an answer. */
  hasHappened: (before: State, now: State, input: Input) => boolean
  /** For what costs more with each level: a price that isn't the one on the screen is not paid. */
  priceIn?: (state: State, input: Input) => number
  /** Said when the back end gives no words. */
  failure: FailureText
  onSuccess?: (answer: Answer | undefined, input: Input) => void
}

const NEW_PRICE = 'El precio cambió y no se cobró nada. Revísalo y vuelve a intentarlo.'

const isRefusal = (answer: unknown) =>
  (answer as { success?: boolean } | null | undefined)?.success === false

/**
 * A press that pays, forges, claims or sends in one of these games: a `useCheckedWrite` that says
 * its failure in the browser's own dialog and leaves every balance fresh. Its button stays closed
 * until it is known how the press went.
 */
export function useGameWrite<Input, Answer, State, Key extends QueryKey>(
  write: GameWrite<Input, Answer, State, Key>,
) {
  const { name, send, state, hasHappened, priceIn, failure: fallback, onSuccess } = write
  // In a record of its own, since a press without an input may be open as well.
  const { run, isRunning, open } = useCheckedWrite<{ input: Input }, { answer?: Answer }, State>({
    name: `game:${name}`,
    movesMoney: true,
    refreshes: [state.queryKey as never],
    async before({ input }) {
      const shown: State | undefined = appQueryClient.getQueryData(state.queryKey)
      const now = await readNow(state)
      // The player's other device may have bought the last level.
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
