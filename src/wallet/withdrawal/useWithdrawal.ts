import { useQueryClient } from '@tanstack/react-query'
import { asNumber, asText, oneOf, wireRecord } from '@/core/kept'
import { HttpFailure, isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { toast } from '@/ui/overlays/toast'
import { payoutQueries, type WithdrawalOrder } from '../payoutQueries'
import { isRequestOf } from './isRequestOf'

/** What tells an order's request from others in the list. */
export const keptOrder = wireRecord<WithdrawalOrder>({
  fires_amount: asNumber,
  payout_method: oneOf('bs', 'usdt_tron'),
  bank_code: asText,
  telefono: asText,
  wallet_address: asText,
})

/** Asks for a withdrawal, and says how that went. After a lost answer, the user's list of requests tells. */
export function useWithdrawal({
  onSuccess,
  onUnanswered,
}: {
  onSuccess: () => void
  onUnanswered: () => void
}) {
  const queryClient = useQueryClient()
  const { redeems, firstRedeem } = payoutQueries

  return useCheckedWrite({
    name: 'withdrawal',
    input: keptOrder,
    send: (order: WithdrawalOrder) => http.post<unknown>('/api/market/redeem-100-fire', order),
    ...byNewRow({
      read: () => readNow(redeems),
      fits: (request, order: WithdrawalOrder) => isRequestOf(order, request),
      idOf: ({ created_at }) => created_at,
    }),
    movesMoney: true,
    success: 'Solicitud de retiro creada exitosamente',
    failure: null,
    onSuccess,
    onFailure: (error) => {
      if (isOutcomeUnknown(error)) onUnanswered()
      const { status, body } = error instanceof HttpFailure ? error : {}
      // The dialog and the wallet's history then show the missing goals.
      if (body?.progress) queryClient.setQueryData(firstRedeem.queryKey, body.progress)
      if (status === 403 && body?.requiresOtp === true) {
        toast.error('Requiere verificación OTP para confirmar el retiro')
      } else showFailure(error, 'Error al crear solicitud')
    },
  })
}
