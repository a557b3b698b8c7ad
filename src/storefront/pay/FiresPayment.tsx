import type { UseQueryResult } from '@tanstack/react-query'
import { QrCode } from 'lucide-react'
import { Navigate, useNavigate } from 'react-router'
import { statusOf } from '@/core/failures'
import { toNumber } from '@/core/numbers'
import { paths } from '@/core/paths'
import { useRaffleQueryGuard } from '@/core/raffleQueryGuard'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { PageSpinner } from '@/ui/Spinner'
import { type FiresPaymentCall, useFiresPayment } from './useFiresPayment'

/** Who asks for how many Fires, and why they can't be paid any more. */
export interface FiresBill {
  payee: string
  fires: unknown
  /** Each is a sentence, or false while it doesn't hold. */
  isExpired: string | false
  isPaid: string | false
}

/** The page on which a customer pays in Fires what somebody asked for with a link. */
export function FiresPayment<Answer>({
  reading,
  bill,
  unavailable,
  ...call
}: FiresPaymentCall<Answer> & {
  reading: UseQueryResult
  /** None when what was read holds nothing to pay. */
  bill: FiresBill | null | undefined
  /** What the page says then. */
  unavailable: string
}) {
  useRaffleQueryGuard()
  const { pay, isPaying } = useFiresPayment(call)

  if (reading.isPending) return <PageSpinner />
  if (statusOf(reading.error) === 404) return <Navigate replace to={paths.lobby} />
  if (!bill) {
    return (
      <EmptyState
        icon={<QrCode />}
        title={<h1>{unavailable}</h1>}
        action={
          <Button look="quiet" isBusy={reading.isFetching} onClick={() => void reading.refetch()}>
            Reintentar
          </Button>
        }
      />
    )
  }
  return <PaymentCard {...{ bill, isPaying }} onPay={pay} />
}

function PaymentCard({
  bill: { payee, fires, isExpired, isPaid },
  isPaying,
  onPay,
}: {
  bill: FiresBill
  isPaying: boolean
  onPay: () => void
}) {
  const navigate = useNavigate()
  // A code scanned with the camera opens a tab that has nothing to go back to.
  const goBack = () =>
    void (window.history.length > 1 ? navigate(-1) : navigate(paths.lobby, { replace: true }))
  return (
    <Card className="mx-auto grid max-w-md gap-5 p-5 sm:mt-8">
      <div className="min-w-0 text-center">
        <p className="text-note font-medium text-soft">Pago con Fires</p>
        <h1 className="truncate text-title">{payee}</h1>
      </div>
      <div className="rounded-card border border-line bg-linear-to-b from-accent/15 to-transparent px-4 py-6 text-center">
        <p className="text-note text-soft">Monto a pagar</p>
        <p className="text-figure wrap-anywhere">
          {String(toNumber(fires)).replace('.', ',')}{' '}
          <span className="text-title text-fire">Fires</span>
        </p>
      </div>
      {isExpired && <Notice tone="warning">{isExpired}</Notice>}
      {isPaid && <Notice tone="good">{isPaid}</Notice>}
      <div className="grid gap-3">
        {!isExpired && !isPaid && (
          <Button isBusy={isPaying} onClick={onPay}>
            {isPaying ? 'Procesando pago…' : 'Pagar con mis Fires'}
          </Button>
        )}
        <Button look="quiet" onClick={goBack}>
          Volver
        </Button>
      </div>
    </Card>
  )
}
