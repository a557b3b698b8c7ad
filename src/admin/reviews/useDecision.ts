import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import type { ReadKey } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useAction } from '../shared/useAction'
import type { Review } from './ReviewCard'
import type { Decision } from './ReviewPage'

interface DecisionOptions<Row, Key extends QueryKey, Sent> {
  /** "fire-request". */
  name: string
  readOf: (state: string) => FetchQueryOptions<Row[], Error, Row[], Key>
  /** The state that this decision leads to. */
  outcome: string
  /** All that a request can be in. */
  states: readonly string[]
  deciderOf: (row: Row) => string | null | undefined
  refreshes: readonly [ReadKey, ...ReadKey[]]
  send: (sent: Sent) => Promise<unknown>
  success: string
  failure: string
  onSuccess: () => void
}

/** A decision about what somebody asked for. The first one counts, whoever makes it. */
export function useDecision<Row extends Review, Key extends QueryKey, Sent>(
  { of, isAccepted }: Decision<Row>,
  {
    name,
    readOf,
    outcome,
    states,
    deciderOf,
    send,
    success,
    ...action
  }: DecisionOptions<Row, Key, Sent>,
) {
  const { user } = useAuth()
  const findNow = async () => {
    for (const state of states) {
      const now = (await readNow(readOf(state))).find(({ id }) => sameId(id, of.id))
      if (now) return now
    }
    return undefined
  }
  return useAction<Sent, 'mine' | { decider?: string | null }>({
    ...action,
    on: `${name}:${of.id}`,
    does: isAccepted ? 'accept' : 'reject',
    send: async (sent) => {
      await send(sent)
      return 'mine'
    },
    find: async () => {
      const now = await findNow()
      if (now?.status === 'pending') return null
      const decider = now && deciderOf(now)
      return now?.status === outcome && decider === user?.username ? 'mine' : { decider }
    },
    success: (answer) => {
      if (answer === 'mine') return success
      return answer.decider
        ? `${answer.decider} ya decidió sobre esto`
        : 'Esto ya tiene una decisión, tuya o de otro administrador'
    },
  })
}
