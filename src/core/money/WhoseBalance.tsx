import { atName, formatCoins, formatFires } from '@/core/format'
import { useAuth } from '@/core/session/session'
import { useBalance } from './balance'

/** "@rosa" where a phone has other accounts open, too: a child would play with his grandmother's Fires. */
export function useNameAmongOpen(): string {
  const { user, savedAccounts } = useAuth()
  const hasOthers = savedAccounts.some(({ id, token }) => token && id !== user?.id)
  return hasOthers ? atName(user?.username) : ''
}

/** What a balance is called where somebody spends it. */
export function useBalanceName(usual: string): string {
  const name = useNameAmongOpen()
  return name ? `Saldo de ${name}` : usual
}

/** For where a press spends at once, and no balance stands beside it. */
export function WhoseBalance() {
  const name = useBalanceName('')
  const { fires, coins } = useBalance()
  return (
    name && (
      <p className="text-note text-soft">
        {name}: {formatFires(fires)} · {formatCoins(coins)}
      </p>
    )
  )
}
