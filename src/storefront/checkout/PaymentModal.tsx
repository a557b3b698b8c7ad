import { Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { formatCount, formatUsd } from '@/core/format'
import { useAuth } from '@/core/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Dialog, DialogFooter } from '@/ui/Dialog'
import { Checkbox } from '@/ui/Toggles'
import { PaymentLineFields } from './PaymentLineFields'
import type { Payment } from './usePayment'
import type { usePlaceOrder } from './usePlaceOrder'

interface PaymentModalProps {
  isOpen: boolean
  onClose: () => void
  payment: Payment
  /** What is being paid. */
  summary: ReactNode
  order: Pick<ReturnType<typeof usePlaceOrder>, 'isPlacing' | 'isUnanswered'>
  handleCheckout: () => void
  /** The form for visitors, above this dialog. */
  children: ReactNode
}

/** Splits the total over the store's ways to pay, and sends the order. */
export function PaymentModal({
  isOpen,
  onClose,
  payment,
  summary,
  order,
  handleCheckout,
  children,
}: PaymentModalProps) {
  const { data, methods, lines, figures } = payment
  const addLine = () => {
    const free = methods.find(({ id }) => !lines.some(({ method }) => method === id))!
    const id = Math.max(0, ...lines.map((line) => line.id)) + 1
    payment.change({ lines: [...lines, { id, method: free.id }] })
  }
  const lacksReference = figures.amounts.bs_transfer > 0 && data.transferReference.trim() === ''

  return (
    <Dialog isOpen={isOpen} title="Confirmar pago" onClose={onClose} ignoresBackdrop>
      <div className="grid gap-5 pb-4">
        {summary}
        {methods.length === 0 && (
          <Notice tone="warning">Esta tienda no tiene métodos de pago disponibles.</Notice>
        )}
        {lines.map((line) => (
          <PaymentLineFields key={line.id} {...{ line, payment }} />
        ))}
        {lines.length < methods.length && (
          <Button look="quiet" icon={<Plus />} onClick={addLine}>
            Añadir método de pago
          </Button>
        )}
        {payment.displayCurrencies.includes('fires') && <ChangeInFires payment={payment} />}
      </div>
      <DialogFooter className="grid gap-3">
        {order.isUnanswered && (
          <Notice tone="warning" title="No recibimos respuesta">
            Puede que tu pedido ya esté creado. Confírmalo de nuevo sin cambiarlo: no se creará dos
            veces.
          </Notice>
        )}
        <Tally figures={figures} />
        <div className="flex gap-3 *:flex-1 *:px-3">
          <Button look="quiet" onClick={onClose}>
            Cancelar
          </Button>
          <Button isBusy={order.isPlacing} disabled={lacksReference} onClick={handleCheckout}>
            {order.isPlacing ? 'Enviando...' : 'Confirmar pedido'}
          </Button>
        </div>
      </DialogFooter>
      {children}
      <SignInOnTheSpot />
    </Dialog>
  )
}

/** How far the total is covered: in sight all the time, since everything here leads to it. */
function Tally({ figures }: Pick<Payment, 'figures'>) {
  const tally = [
    { label: 'Pagado', amount: figures.paid },
    { label: 'Falta por pagar', amount: figures.remaining, colour: 'text-fire' },
    { label: 'Cambio estimado', amount: figures.change, colour: 'text-good' },
  ]
  return (
    <dl className="flex justify-between">
      {tally.map(({ label, amount, colour }) => (
        <div key={label}>
          <dt className="text-note text-soft">{label}</dt>
          <dd className={cx('font-bold', amount > 0 && colour)}>{formatUsd(amount)}</dd>
        </div>
      ))}
    </dl>
  )
}

function ChangeInFires({ payment }: { payment: Payment }) {
  const { user } = useAuth()
  const { data, figures, rates, change } = payment
  return (
    <Checkbox
      label={`Convertir el cambio (${formatCount(figures.change * rates.fires)} 🔥) en Fuegos para mi billetera`}
      checked={data.givesChangeInFires}
      disabled={figures.change === 0 || !user}
      onChange={(givesChangeInFires) => change({ givesChangeInFires })}
    />
  )
}
