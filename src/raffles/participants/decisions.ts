/*
 * Approves or rejects a purchase request and keeps the cached participants in step. Both exported
 * hooks pass their status, call and texts to useDecision, which holds the whole course of a write.
 * After a success it changes the request's status in the cache, and it names the raffle's detail
 * and participants as the queries to refresh.
 */
import { appQueryClient } from '@/core/net/queryClient'
import { doneWith } from '@/core/writes/doneWith'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import type { RafflePurchaseRequest } from '../records'
import { roomApi } from '../room/roomApi'
import { roomQueries } from '../roomQueries'

/**
 * A sort key: 0 while pending, 1 once decided. Sorting is stable, so approved A, pending B,
 * pending C becomes B, C, A, with the pending ones still in their order.
 */
const isDecided = ({ status }: RafflePurchaseRequest) => Number(status !== 'pending')

export const buyerOf = ({ buyerProfile, telegramUsername }: RafflePurchaseRequest) =>
  buyerProfile?.displayName || telegramUsername || 'Usuario'

/** Names the request: one person may have sent several. */
export const aboutRequest = (request: RafflePurchaseRequest) => [
  buyerOf(request),
  request.numbers?.length && `números ${request.numbers.join(', ')}`,
]

function useDecision<Input extends { request: RafflePurchaseRequest }>(
  code: string,
  decision: {
    status: 'approved' | 'rejected'
    send: (input: Input) => Promise<{ message?: string }>
    success: string
    failure: string
  },
) {
  const participants = roomQueries.participants(code)
  // Looks in a new read for the request with the wanted status, as when the server stored the
  // decision but its reply got lost. The empty object then serves as the reply: it has no message,
  // so the success text falls back to the decision's own.
  const findDecided = async ({ request: { requestId } }: Input) => {
    const { requests } = await readNow(participants)
    return (
      requests?.some((one) => one.requestId === requestId && one.status === decision.status) && {}
    )
  }
  return useWrite({
    // Requests asks isRunningFor with the same requestId. Another key here would leave the row's
    // buttons open during the write.
    rowOf: ({ request }) => request.requestId,
    send: (input: Input) =>
      orFoundInPlace<{ message?: string }>(decision.send(input), () => findDecided(input)),
    refreshes: [roomQueries.detail(code).queryKey, participants.queryKey],
    success: ({ message }, { request }) =>
      doneWith(message || decision.success, ...aboutRequest(request)),
    failure: decision.failure,
    // A decided request leaves the list at once. Otherwise it offers the same decision until the
    // next read, and then moves the rows under the finger.
    onSuccess: (_, { request: { requestId } }) =>
      appQueryClient.setQueryData(
        participants.queryKey,
        (reply) =>
          reply && {
            ...reply,
            requests: reply.requests
              ?.map((one) =>
                one.requestId === requestId ? { ...one, status: decision.status } : one,
              )
              .toSorted((one, other) => isDecided(one) - isDecided(other)),
          },
      ),
  })
}

export const useApprovePurchaseRequest = (code: string) =>
  useDecision(code, {
    status: 'approved',
    send: ({ request }) => roomApi.approvePurchaseRequest(code, request.requestId),
    success: 'Solicitud aprobada exitosamente',
    failure: 'Error al aprobar solicitud',
  })

/**
 * The input carries a reason beside the request. useDecision itself reads only the request and
 * passes the rest through to `send`.
 */
export const useRejectPurchaseRequest = (code: string) =>
  useDecision<{ request: RafflePurchaseRequest; reason: string }>(code, {
    status: 'rejected',
    send: ({ request, reason }) => roomApi.rejectPurchaseRequest(code, request.requestId, reason),
    success: 'Solicitud rechazada',
    failure: 'Error al rechazar solicitud',
  })
