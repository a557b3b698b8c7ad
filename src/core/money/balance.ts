import { queryOptions, useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { appQueryClient, sharedKey } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { storeBalance } from '@/core/session/storedSession'
import type { UserRecord, WalletBalance } from '@/core/session/user'

/** The key of every read that shows money begins with it: whatever moves money has them all read again. */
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

/** What the signed-in user has: the one balance that screens show and checks go by. */
export function useBalance(): Balance {
  const user: UserRecord | null = useAuth().user
  // Until the first answer, it is what the session began with.
  return useQuery(balanceQuery(user?.id)).data ?? balanceOf(user)
}

/** Keeps the balance current while a screen is open. What shows it is all that is drawn again. */
export function useBalancePoll(refetchInterval: number | (() => number)): void {
  const userId = useAuth().user?.id
  useQuery({ ...balanceQuery(userId), refetchInterval, notifyOnChangeProps: [] })
}

/**
 * Money may have moved without a write of this screen's own: a prize, a refund. Resolves once
 * everything that shows money has been read again.
 */
export const moneyMoved = () => appQueryClient.invalidateQueries({ queryKey: MONEY })
