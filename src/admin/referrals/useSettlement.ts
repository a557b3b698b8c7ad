import type { Shape } from '@/core/kept'
import { type FailureText, statusOf } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { useOperation } from '@/core/writes/useOperation'
import { REFERRAL_STATS, referralQueries } from './queries'

const LISTS = [
  referralQueries.sources.queryKey,
  referralQueries.buckets.queryKey,
  REFERRAL_STATS,
] as const

const readLists = () =>
  Promise.all(LISTS.map((queryKey) => appQueryClient.invalidateQueries({ queryKey })))

/**
 * One of the steps by which commissions are paid out. Only one runs at a time, after a question. It keeps
 * its id until its outcome is known, and ends once the lists were read again.
 */
export function useSettlement<Group, Answer>(step: {
  name: string
  group: Shape<Group>
  question: (group: Group) => string
  newId: (group: Group) => string
  send: (group: Group, client_operation_id: string) => Promise<Answer>
  success: (answer: Answer) => string
  failure: FailureText
}) {
  const operation = useOperation({
    name: `admin:${step.name}`,
    input: step.group,
    newId: step.newId,
    send: async (group: Group, id) => {
      try {
        const answer = await step.send(group, id)
        await readLists()
        return answer
      } catch (error) {
        // A colleague may have settled it already, so the lists are read again.
        if (statusOf(error)) await readLists()
        throw error
      }
    },
    movesMoney: true,
    success: step.success,
    failure: step.failure,
  })
  return {
    ...operation,
    run: async (group: Group) => {
      if (!window.confirm(step.question(group))) return false
      const hasWorked = await operation.run(group)
      // The next try gets a new id, as the back end may remember that it refused this one.
      if (!hasWorked) operation.leave()
      return hasWorked
    },
    isClosed: operation.isRunning || operation.open !== undefined,
  }
}
