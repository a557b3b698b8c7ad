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
 * One of the steps by which commissions reach people: one at a time, asked before it begins. It
 * keeps its id until its outcome is known, and ends when the lists were read again.
 */
export function useSettlement<Group, Answer>(step: {
  name: string
  question: (group: Group) => string
  newId: (group: Group) => string
  send: (group: Group, client_operation_id: string) => Promise<Answer>
  success: (answer: Answer) => string
  failure: FailureText
}) {
  const operation = useOperation({
    name: `admin:${step.name}`,
    newId: step.newId,
    send: async (group: Group, id) => {
      try {
        const answer = await step.send(group, id)
        await readLists()
        return answer
      } catch (error) {
        // Somebody else may have been faster: the lists show what holds now.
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
      // A back end that remembers refusals would refuse the same id for ever.
      if (!hasWorked) operation.leave()
      return hasWorked
    },
    isClosed: operation.isRunning || operation.open !== undefined,
  }
}
