import { toast } from '@/ui/toast'
import { isOutcomeUnknown } from '@/core/failures'
import { http } from '@/core/http'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session'
import { useWrite } from '@/core/useWrite'
import type { ExperiencePurchase } from '../payoutQueries'
import { celebrate } from './celebrate'

/** Buys experience points, and celebrates them. */
export function usePurchase(onSuccess: () => void) {
  const { user, updateUser, refreshUser } = useAuth()

  /** The call carries no key against repetition, so after a lost answer the profile must tell. */
  const findPurchase = async (points: number): Promise<ExperiencePurchase | null> => {
    const now = await refreshUser()
    if (!now || toNumber(now.experience) < toNumber(user?.experience) + points) return null
    return {
      newExperience: toNumber(now.experience),
      newCoinsBalance: toNumber(now.coins_balance),
      newFiresBalance: toNumber(now.fires_balance),
    }
  }

  return useWrite({
    send: async (points: number) => {
      try {
        return await http.post<ExperiencePurchase>('/api/experience/buy', { amount: points })
      } catch (error) {
        const purchase = isOutcomeUnknown(error) ? await findPurchase(points) : null
        if (purchase) return purchase
        throw error
      }
    },
    refreshes: [['header-balance'], ['wallet-transactions'], ['user-stats']],
    failure: 'Error al comprar experiencia',
    onSuccess: (answer) => {
      void celebrate()
      toast.success('Con esta experiencia transforma tu camino..!', { duration: 5000, icon: '✨' })
      if (user) {
        updateUser({
          ...user,
          experience: toNumber(answer.newExperience),
          coins_balance: answer.newCoinsBalance,
          fires_balance: answer.newFiresBalance,
        })
      }
      onSuccess()
    },
  })
}
