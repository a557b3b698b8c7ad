import { useQuery } from '@tanstack/react-query'
import { fiatQuery } from '@/core/money/fiat'
import type { KnownRates } from '@/store/money/rates'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'

/** Why some ways to pay are closed, and how to open them. */
export function MissingRates({ rates }: { rates: KnownRates }) {
  // This reads the rates with each payment: a till stays open all day.
  const { refetch, isFetching } = useQuery(fiatQuery)
  const closed = [rates.bs === null && 'Bs', rates.fires === null && 'Fuegos'].filter(Boolean)
  if (closed.length === 0) return null
  return (
    <Notice tone="warning" title="Aún no tenemos la tasa de hoy">
      <p>
        No se puede cobrar en {closed.join(' ni en ')}. Mientras tanto, cobra en dólares o USDT.
      </p>
      <Button
        look="quiet"
        size="small"
        className="mt-2"
        isBusy={isFetching}
        onClick={() => void refetch()}
      >
        Reintentar
      </Button>
    </Notice>
  )
}
