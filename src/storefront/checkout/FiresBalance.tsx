import { useQuery } from '@tanstack/react-query'
import { formatFires } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { useBalanceName } from '@/core/money/WhoseBalance'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import { walletQueries } from '@/wallet/queries'

/** The buyer's Fires, and the way to buy more when they aren't enough. */
export function FiresBalance({ missing, onBuy }: { missing: number; onBuy: () => void }) {
  const { user } = useAuth()
  const balance = useBalance()
  const balanceName = useBalanceName('Tu saldo')
  // Purchases on their way are read only if Fires are missing: that may take many reads.
  const { data: awaited = [] } = useQuery(walletQueries.awaited(missing > 0 ? user?.id : undefined))
  if (!user) return null
  return (
    <div>
      <div className="flex min-h-11 items-center justify-between gap-3">
        <p className="text-soft">
          {balanceName}: <b className="text-fire">{formatFires(balance.fires)}</b>
          {missing > 0 && (
            <span className="block text-note text-bad">Te faltan {formatFires(missing)}</span>
          )}
        </p>
        {missing > 0 && (
          <Button look="quiet" size="small" onClick={onBuy}>
            Conseguir más
          </Button>
        )}
      </div>
      {awaited.map(({ id, amount }) => (
        <p key={id} className="text-note text-soft">
          Ya pediste {formatFires(amount)}: llegan cuando confirmemos tu pago.
        </p>
      ))}
    </div>
  )
}
