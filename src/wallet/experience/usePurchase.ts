import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import type { ProfileAnswer } from '@/core/session/user'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { toast } from '@/ui/overlays/toast'
import type { ExperiencePurchase } from '../payoutQueries'
import { BALANCE_READS } from '../queries'
import { celebrate } from './celebrate'

/** Buys experience points, and celebrates them. */
export function usePurchase(onSuccess: () => void) {
  const { user, updateUser } = useAuth()

  const readFigures = async (): Promise<ExperiencePurchase> => {
    const { experience, stats = {} } = await http.get<ProfileAnswer>(
      apiPath`/api/profile/${user!.id}`,
    )
    return {
      newExperience: toNumber(experience),
      newCoinsBalance: toNumber(stats.coins_balance),
      newFiresBalance: toNumber(stats.fires_balance),
    }
  }

  return useCheckedWrite({
    name: 'experience',
    send: (amount: number) => http.post<ExperiencePurchase>('/api/experience/buy', { amount }),
    before: async () => toNumber((await readFigures()).newExperience),
    find: async (points, experience) => {
      const now = await readFigures()
      return toNumber(now.newExperience) >= experience + points ? now : null
    },
    refreshes: BALANCE_READS,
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
