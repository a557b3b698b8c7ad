import { showFailure } from '@/core/net/failures'
import { type Refreshes, useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { AgentRefusal } from './agentOf'

/** A task that takes the agent a while. A toast says so until the result replaces it. */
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
