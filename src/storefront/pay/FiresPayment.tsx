import type { UseQueryResult } from '@tanstack/react-query'
import { QrCode } from 'lucide-react'
import { useState } from 'react'
import { Link, Navigate, useLocation, useNavigate, useNavigationType } from 'react-router'
import { paths } from '@/core/links/paths'
import { WhoseBalance } from '@/core/money/WhoseBalance'
import { statusOf } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useRaffleQueryGuard } from '@/raffles/raffleQueryGuard'
import { Notice } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { PageSpinner } from '@/ui/Spinner'
import { type FiresPaymentCall, useFiresPayment } from './useFiresPayment'

/** Who asks for how many Fires, and why they can't be paid any more. */
export interface FiresBill {
  payee: string
  fires: unknown
  /** Each is the sentence to show, or false while it doesn't apply. */
  isExpired: string | false
  isPaid: string | false
  /** False if somebody else has paid it, or it was paid in another way. */
  isPayer?: boolean
  /** The address of its invoice, once it is paid. */
  invoicePath?: string
}

/**
 * Gives each scan its own key, even if two lead to the same page: the counter may ask for another order by
 * then, or have prolonged an expired code. As a component's `key` it removes everything of the bill before.
 */
export function useScan(): string {
  const { key } = useLocation()
  const isFollowed = useNavigationType() !== 'REPLACE'
  const [scan, setScan] = useState(key)
  if (isFollowed && scan !== key) setScan(key)
  return scan
}

/** The page where a customer pays in Fires what a link asks for. */
export function FiresPayment<Answer>({
  reading,
  bill,
  unavailable,
  storePath,
  ...call
}: FiresPaymentCall<Answer> & {
  reading: UseQueryResult
  /** Null when there is nothing to pay. */
  bill: FiresBill | null | undefined
  /** What the page says when there is no bill. */
  unavailable: string
  /** The store's page, offered when a printed code leads here and there is nothing to pay. */
  storePath?: string
}) {
  useRaffleQueryGuard()
  const { pathname } = useLocation()
  const payment = useFiresPayment(call)

  if (payment.isOpen) {
    // The bill's own address is opened, because only that leads back to it after a reload.
    if (pathname !== call.returnTo) return <Navigate replace to={call.returnTo} />
    return (
      <Card className="mx-auto grid max-w-md gap-4 p-5 sm:mt-8">
        <h1 className="text-center text-title">Pago con Fires</h1>
        <OpenOutcome of={payment}>
          {() =>
            'No recibimos respuesta de tu pago. No pagues de nuevo: lo comprobamos en cuanto vuelva la conexión.'
          }
        </OpenOutcome>
      </Card>
    )
  }
  // An old read may belong to the last scan.
  if (!reading.isFetchedAfterMount) return <PageSpinner />
  if (statusOf(reading.error) === 404) return <Navigate replace to={paths.lobby} />
  if (!bill) {
    return (
      <EmptyState
        icon={<QrCode />}
        title={<h1>{unavailable}</h1>}
        action={
          <div className="flex flex-wrap justify-center gap-3">
            <Button look="quiet" isBusy={reading.isFetching} onClick={() => void reading.refetch()}>
              Reintentar
            </Button>
            {storePath && (
              <Link to={storePath} className={buttonClass()}>
                Ver la tienda
              </Link>
            )}
          </div>
        }
      />
    )
  }
  return (
    <PaymentCard
      bill={bill}
      isPaying={payment.isRunning}
      notMade={payment.notMade}
      onPay={payment.pay}
    />
  )
}

function PaymentCard({
  bill: { payee, fires, isExpired, isPaid, isPayer = true, invoicePath },
  notMade,
  isPaying,
  onPay,
}: {
  bill: FiresBill
  isPaying: boolean
  notMade: string | false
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
        <h1 className="text-title wrap-anywhere">{payee}</h1>
      </div>
      <div className="rounded-card border border-line bg-linear-to-b from-accent/15 to-transparent px-4 py-6 text-center">
        <p className="text-note text-soft">Monto a pagar</p>
        <p className="text-figure wrap-anywhere">
          {String(toNumber(fires)).replace('.', ',')}{' '}
          <span className="text-title text-fire">Fires</span>
        </p>
        <WhoseBalance />
      </div>
      {isExpired && <Notice tone="warning">{isExpired}</Notice>}
      {isPaid && (
        <Notice tone={isPayer ? 'good' : 'warning'}>
          {isPaid}
          {/* Two tills may ask for the same sum, and a customer may take the other's bill for theirs. */}
          {!isPayer && ' No se pagó con tus Fires. Si la tuya es otra, escanea su código.'}
        </Notice>
      )}
      {notMade && !isPaid && <Notice tone="bad">{notMade}</Notice>}
      <div className="grid gap-3">
        {isPaid && isPayer && invoicePath && (
          <Link to={invoicePath} className={buttonClass()}>
            Ver factura
          </Link>
        )}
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
