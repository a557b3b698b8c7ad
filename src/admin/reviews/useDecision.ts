import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import type { ReadKey } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useAction } from '../shared/useAction'
import { ALL } from './queries'
import type { Review } from './ReviewCard'

/** Yes or no, with what was typed about it. */
export interface Decided<Typed> {
  isAccepted: boolean
  typed: Typed
}

interface DecisionOptions<Row, Key extends QueryKey, Typed> {
  /** "fire-request". */
  name: string
  readOf: (state: string) => FetchQueryOptions<Row[], Error, Row[], Key>
  /** The state of those that were accepted. */
  accepted: string
  deciderOf: (row: Row) => string | null | undefined
  refreshes: readonly [ReadKey, ...ReadKey[]]
  send: (decided: Decided<Typed>) => Promise<unknown>
  success: (isAccepted: boolean) => string
  failure: string
  onSuccess: () => void
}

export const actsOn = (name: string, id: WireId) => `${name}:${id}`

/** The decision about what somebody asked for. The first one counts, whoever makes it. */
export function useDecision<Row extends Review, Key extends QueryKey, Typed>(
  { id }: Row,
  { name, readOf, accepted, deciderOf, send, success, ...action }: DecisionOptions<Row, Key, Typed>,
) {
  const { user } = useAuth()
  const findNow = async () => {
    // More may wait than a list holds, which begins with the oldest; the newest stand in "Todas".
    for (const state of ['pending', accepted, 'rejected', ALL]) {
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
      if (now?.status === 'pending') return null
      const decider = now && deciderOf(now)
      const isAsDecided = now?.status === (isAccepted ? accepted : 'rejected')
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
