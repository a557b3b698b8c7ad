import { queryOptions, useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { appQueryClient, sharedKey } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { storeBalance } from '@/core/session/storedSession'
import type { UserRecord, WalletBalance } from '@/core/session/user'

/** Begins the key of every read that shows money: a write that moves money repeats them all. */
export const MONEY = sharedKey('money')

export type Balance = Record<'fires' | 'coins', number>

const balanceOf = (record: WalletBalance | null): Balance => ({
  fires: toNumber(record?.fires_balance),
  coins: toNumber(record?.coins_balance),
})

export const balanceQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: [...MONEY, 'balance', userId],
    enabled: Boolean(userId),
    queryFn: async ({ signal }) => {
      const params = { _ts: Date.now() }
      const answer = await http.get<WalletBalance>('/api/economy/balance', { params, signal })
      storeBalance(answer)
      return balanceOf(answer)
    },
    staleTime: 10_000,
  })

/** The balance of the signed-in user, for every screen and every check. */
export function useBalance(): Balance {
  const user: UserRecord | null = useAuth().user
  // Until the first answer, the balance is the one that came with the session.
  return useQuery(balanceQuery(user?.id)).data ?? balanceOf(user)
}

/** Keeps the balance current while a screen is open. Only what shows it is drawn again. */
export function useBalancePoll(refetchInterval: number | (() => number)): void {
  const userId = useAuth().user?.id
  useQuery({ ...balanceQuery(userId), refetchInterval, notifyOnChangeProps: [] })
}

/**
 * Reads everything that shows money again, and resolves once that is done. For money that moves
 * without a write of this screen: a prize, a refund.
 */
export const moneyMoved = () => appQueryClient.invalidateQueries({ queryKey: MONEY })
