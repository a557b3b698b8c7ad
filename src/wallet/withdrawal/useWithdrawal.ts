import { useQuery, useQueryClient } from '@tanstack/react-query'
import { toast } from '@/ui/toast'
import { isOutcomeUnknown, HttpFailure, showFailure } from '@/core/failures'
import { http } from '@/core/http'
import { useWrite } from '@/core/useWrite'
import { payoutQueries, type RedeemRequest, type WithdrawalOrder } from '../payoutQueries'

const newest = (requests: RedeemRequest[]) =>
  Math.max(0, ...requests.map(({ created_at }) => Date.parse(created_at)))

/** Asks for a withdrawal, and says how that went. */
export function useWithdrawal(isOpen: boolean, onSuccess: () => void) {
  const queryClient = useQueryClient()
  const { data: requestsBefore } = useQuery({ ...payoutQueries.redeems, enabled: isOpen })

  /** The call carries no key against repetition, so after a lost answer the list must tell. */
  const hasArrived = async () => {
    const requests = await queryClient.fetchQuery({
      ...payoutQueries.redeems,
      staleTime: 0,
      retry: 2,
    })
    return requestsBefore !== undefined && newest(requests) > newest(requestsBefore)
  }

  return useWrite({
    send: async (order: WithdrawalOrder) => {
      try {
        await http.post('/api/market/redeem-100-fire', order)
      } catch (error) {
        if (!isOutcomeUnknown(error) || !(await hasArrived())) throw error
      }
    },
    refreshes: [
      payoutQueries.redeems.queryKey,
      payoutQueries.firstRedeem.queryKey,
      ['wallet-transactions'],
      ['user-stats'],
      ['header-balance'],
    ],
    success: 'Solicitud de retiro creada exitosamente',
    failure: null,
    onSuccess,
    onFailure: (error) => {
      const { status, body } = error instanceof HttpFailure ? error : {}
      // The wallet's history shows the goals that are still missing.
      if (body?.progress) {
        queryClient.setQueryData(payoutQueries.firstRedeem.queryKey, body.progress)
      }
      if (status === 403 && body?.requiresOtp === true) {
        toast.error('Requiere verificación OTP para confirmar el retiro')
      } else showFailure(error, 'Error al crear solicitud')
    },
  })
}
