import { atName, formatCoins, formatFires } from '@/core/format'
import { useAuth } from '@/core/session/session'
import { useBalance } from './balance'

/** "@rosa" where a phone has several accounts open: a child may hold his grandmother's phone. */
export function useNameAmongOpen(): string {
  const { user, savedAccounts } = useAuth()
  const hasOthers = savedAccounts.some(({ id, token }) => token && id !== user?.id)
  return hasOthers ? atName(user?.username) : ''
}

/** `usual`, or "Saldo de @rosa" where a phone has several accounts open. */
export function useBalanceName(usual: string): string {
  const name = useNameAmongOpen()
  return name ? `Saldo de ${name}` : usual
}

/** Whose balance a press will spend, for buttons that have no balance beside them. */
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
