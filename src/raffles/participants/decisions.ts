import type { WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { roomApi } from '../room/roomApi'
import { roomQueries } from '../roomQueries'

function useDecision<Input extends { requestId: WireId }>(
  code: string,
  decision: {
    status: 'approved' | 'rejected'
    send: (input: Input) => Promise<{ message?: string }>
    success: string
    failure: string
  },
) {
  const participants = roomQueries.participants(code)
  const findDecided = async ({ requestId }: Input) => {
    const { requests } = await readNow(participants)
    return (
      requests?.some((one) => one.requestId === requestId && one.status === decision.status) && {}
    )
  }
  return useWrite({
    send: (input: Input) =>
      orFoundInPlace<{ message?: string }>(decision.send(input), () => findDecided(input)),
    refreshes: [roomQueries.detail(code).queryKey, participants.queryKey],
    success: ({ message }) => message || decision.success,
    failure: decision.failure,
  })
}

export const useApprovePurchaseRequest = (code: string) =>
  useDecision(code, {
    status: 'approved',
    send: ({ requestId }) => roomApi.approvePurchaseRequest(code, requestId),
    success: 'Solicitud aprobada exitosamente',
    failure: 'Error al aprobar solicitud',
  })

export const useRejectPurchaseRequest = (code: string) =>
  useDecision<{ requestId: WireId; reason: string }>(code, {
    status: 'rejected',
    send: ({ requestId, reason }) => roomApi.rejectPurchaseRequest(code, requestId, reason),
    success: 'Solicitud rechazada',
    failure: 'Error al rechazar solicitud',
  })
