/*
 * Sends an accept or reject through `useAction` and words the result. A send that gets its answer
 * gives 'mine'; after a lost answer, `find` looks the request up in its lists and gives 'mine' or
 * who decided, and `success` picks the text from that.
 */
import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import type { ReadKey } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { useAction } from '../shared/useAction'
import { ALL } from './queries'
import type { Review } from './ReviewCard'

/** A decision, with what was typed for it. */
export interface Decided<Typed> {
  isAccepted: boolean
  typed: Typed
}

interface DecisionOptions<Row, Key extends QueryKey, Typed> {
  /** "fire-request". */
  name: string
  readOf: (state: string) => FetchQueryOptions<Row[], Error, Row[], Key>
  /** The state of accepted requests. */
  accepted: string
  deciderOf: (row: Row) => string | null | undefined
  refreshes: readonly [ReadKey, ...ReadKey[]]
  send: (decided: Decided<Typed>) => Promise<unknown>
  success: (isAccepted: boolean) => string
  failure: string
  onSuccess: () => void
}

/**
 * `ReviewPage` looks for this same string among the running actions to mark a card as changing, so
 * both must build it here: 'fire-request' and 7 give 'fire-request:7'.
 */
export const actsOn = (name: string, id: WireId) => `${name}:${id}`

/** Decides about a request. If two administrators decide, the first decision counts. */
export function useDecision<Row extends Review, Key extends QueryKey, Typed>(
  { id }: Row,
  { name, readOf, accepted, deciderOf, send, success, ...action }: DecisionOptions<Row, Key, Typed>,
) {
  const { user } = useAuth()
  const findNow = async () => {
    // The list of pending ones holds only the oldest, so the others are searched too.
    for (const state of ['pending', accepted, 'rejected', ALL]) {
      // Reads one list after another and stops at the first that holds the id, so ALL is read only
      // if the others lack it.
      const now = (await readNow(readOf(state))).find((row) => sameId(row.id, id))
      if (now) return now
    }
    return undefined
  }
  return useAction<Decided<Typed>, 'mine' | { decider?: string | null }>({
    ...action,
    on: actsOn(name, id),
    does: 'decide',
    send: async (decided) => {
      await send(decided)
      return 'mine'
    },
    find: async ({ isAccepted }) => {
      const now = await findNow()
      // Still pending means that no decision was stored, so null reports that there is no answer
      // to stand in.
      if (now?.status === 'pending') return null
      const decider = now && deciderOf(now)
      const isAsDecided = now?.status === (isAccepted ? accepted : 'rejected')
      // A request found in no list gives an undefined decider, which `success` words without a
      // name.
      return isAsDecided && decider === user?.username ? 'mine' : { decider }
    },
    success: (answer, { isAccepted }) => {
      if (answer === 'mine') return success(isAccepted)
      return answer.decider
        ? `${answer.decider} ya decidió sobre esto`
        : 'Esto ya tiene una decisión, tuya o de otro administrador'
    },
  })
}
