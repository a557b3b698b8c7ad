/*
 * Posts a purchase of experience points and uses the profile's own figure to tell whether it took
 * effect. The experience read beforehand is the baseline that a later read is compared with. On
 * success the session's user gets the new figure before the caller's `onSuccess` runs.
 */
import { asNumber } from '@/core/kept'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import type { ProfileAnswer } from '@/core/session/user'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { toast } from '@/ui/overlays/toast'
import type { ExperiencePurchase } from '../payoutQueries'
import { celebrate } from './celebrate'

/** Buys experience points, and celebrates them. */
export function usePurchase(onSuccess: () => void) {
  const { user, updateUser } = useAuth()

  // Uses `user!`, so it must not run before somebody is signed in.
  const readExperience = async () =>
    toNumber((await http.get<ProfileAnswer>(apiPath`/api/profile/${user!.id}`)).experience)

  return useCheckedWrite<number, Pick<ExperiencePurchase, 'newExperience'>, number>({
    name: 'experience',
    input: asNumber,
    known: asNumber,
    send: (amount) => http.post('/api/experience/buy', { amount }),
    before: readExperience,
    // With 100 points before and 50 bought, a reading of 150 or more yields the result and 149
    // yields null.
    find: async (points, before) => {
      const newExperience = await readExperience()
      return newExperience >= before + points ? { newExperience } : null
    },
    movesMoney: true,
    failure: 'Error al comprar experiencia',
    onSuccess: ({ newExperience }) => {
      void celebrate()
      toast.success('Con esta experiencia transforma tu camino..!', { duration: 5000, icon: '✨' })
      // Spreads the user as it was when this hook last rendered and replaces the experience alone.
      // `newExperience` may come as text, hence the conversion.
      if (user) updateUser({ ...user, experience: toNumber(newExperience) })
      onSuccess()
    },
  })
}
