import { type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { toast } from '@/ui/toast'
import { isOutcomeUnknown, showFailure } from './failures'
import { useAuth } from './session'

interface Write<Input, Answer> {
  send: (input: Input) => Promise<Answer>
  /** The reads that this write changes; every query whose key begins like one of them. */
  refreshes: QueryKey[]
  /** The signed-in user's balances or profile change too. */
  refreshesUser?: boolean
  /** The toast of a success; left out when the screen itself shows it. */
  success?: string | ((answer: Answer, input: Input) => string)
  /** The toast of a failure that the back end gives no words for; null when the screen tells it. */
  failure: string | null
  onSuccess?: (answer: Answer, input: Input) => void
  onFailure?: (error: unknown, input: Input) => void
}

/**
 * One change of server data: sends it, says how it went and refreshes what it touched.
 * `run` never rejects, and does nothing while an earlier run is still on its way.
 */
export function useWrite<Input = void, Answer = unknown>(write: Write<Input, Answer>) {
  const queryClient = useQueryClient()
  const { refreshUser } = useAuth()
  const isOnItsWay = useRef(false)
  const [isRunning, setIsRunning] = useState(false)
  // Without a network it fails at once. Waiting for one would send what was given up long ago.
  const mutation = useMutation({ mutationFn: write.send, networkMode: 'always' })

  const refresh = async () => {
    if (write.refreshesUser) await refreshUser()
    for (const queryKey of write.refreshes) void queryClient.invalidateQueries({ queryKey })
  }

  const run = async (input: Input): Promise<void> => {
    if (isOnItsWay.current) return
    isOnItsWay.current = true
    setIsRunning(true)
    try {
      const answer = await mutation.mutateAsync(input)
      const { success } = write
      if (success) toast.success(typeof success === 'string' ? success : success(answer, input))
      await refresh()
      write.onSuccess?.(answer, input)
    } catch (error) {
      if (write.failure !== null) showFailure(error, write.failure)
      if (isOutcomeUnknown(error)) void refresh()
      write.onFailure?.(error, input)
    } finally {
      isOnItsWay.current = false
      setIsRunning(false)
    }
  }

  return { run, isRunning, error: mutation.error }
}
