import { showFailure } from '@/core/net/failures'
import { type Refreshes, useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { AgentRefusal } from './agentOf'

/** Work that takes the agent a while: a toast waits, and the result takes its place. */
export function useLongTask({
  id,
  send,
  refreshes,
  waiting,
  success,
  failure,
  refused = failure,
}: Record<'id' | 'waiting' | 'success' | 'failure', string> & {
  send: () => Promise<unknown>
  refreshes: Refreshes
  refused?: string
}) {
  return useWrite({
    send: () => {
      toast.loading(waiting, { id })
      return send()
    },
    refreshes,
    failure: null,
    onSuccess: () => toast.success(success, { id }),
    onFailure: (error) => {
      toast.dismiss(id)
      showFailure(error, error instanceof AgentRefusal ? refused : failure)
    },
  })
}
