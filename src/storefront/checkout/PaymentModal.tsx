/*
 * Draws the dialog in which a buyer covers the total and confirms the order. The payment hook's
 * object holds what was typed, the figures worked out from it and a change function: the fields
 * write through that function, and the tally, notices and footer read the figures, so nothing here
 * keeps a copy. The ordering object decides which screen is seen: an open purchase replaces the
 * columns and the footer. Otherwise the basket's obstacles come first, then the message for a free
 * order, then the payment lines. Sending itself is left to the caller's handler.
 */
import { Plus } from 'lucide-react'
import { type ReactNode, type RefObject, useRef } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { formatCount, formatUsd } from '@/core/format'
import { PriceChanges } from '@/core/money/PriceChanges'
import { useAuth } from '@/core/session/session'
import { refundAdvice } from '@/store/orders/refunds'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Checkbox } from '@/ui/fields/Toggles'
import { Dialog, DialogColumns, DialogFooter } from '@/ui/overlays/Dialog'
import type { Basket } from './basket'
import { Obstacles } from './Obstacles'
import { OpenPurchase } from './OpenPurchase'
import { lostTransfer } from './payment'
import { PaymentLineFields } from './PaymentLineFields'
import { RateNotice } from './RateNotice'
import type { Ordering } from './useOrdering'
import type { Payment } from './usePayment'
import type { PaymentRates } from './usePaymentRates'

interface PaymentModalProps {
  isOpen: boolean
  onClose: () => void
  payment: Payment
  summary: ReactNode
  /**
   * Its open flag swaps the form for the purchase that is under way, and isRunning keeps the
   * confirm button busy.
   */
  ordering: Ordering
  /** While the store won't accept it, no bank data is shown. */
  basket: Basket
  paymentRates: PaymentRates
  /**
   * Only passed through: the dialog hands it by way of Methods to the fields of each payment line.
   */
  onBuyFires: () => void
  handleCheckout: () => void
  /** The form for visitors, which lies above this dialog. */
  children: ReactNode
}

/** Splits the total over the store's ways to pay, and sends the order. */
export function PaymentModal({
  isOpen,
  onClose,
  payment,
  summary,
  ordering,
  basket: { obstacles, changed },
  paymentRates,
  onBuyFires,
  handleCheckout,
  children,
}: PaymentModalProps) {
  const { data, figures } = payment
  // An order that is on its way may have taken the last unit itself.
  const isBlocked = obstacles.length > 0 && !ordering.isRunning
  // An order can cost nothing, such as a fitting or a first lesson: then no reference is asked for.
  const isFree = figures.total === 0 && figures.paid === 0
  // How to get money back: the last unit may have been sold while the buyer was at their bank.
  const advice = refundAdvice({ payment_method: { source: 'storefront', ...figures.amounts } })
  // A method counts only with money on it: a transfer line left at 0 asks for no reference, while
  // one with 5 does.
  const isTransferred = payment.methods.some(
    ({ id, proof }) => proof === 'transfer_reference' && figures.amounts[id] > 0,
  )
  // Spaces alone don't count as a reference. This disables the confirm button, but the button that
  // names the gap waits until the amounts cover the total, so that buyers aren't sent to the
  // reference while they still divide the sum.
  const lacksReference = isTransferred && data.transferReference.trim() === ''
  // Shared between the footer and the payment lines: the fields get it through Methods, and the
  // footer's button uses it to move the focus there. It is null while no such field is mounted,
  // hence the optional call.
  const reference = useRef<HTMLInputElement>(null)

  // The visitors' form and the sign-in stay outside the condition on the open purchase, so they
  // remain mounted whichever screen is shown. An amount that falls short doesn't disable the
  // confirm button: that tap still reaches handleCheckout.
  return (
    <Dialog
      isOpen={isOpen}
      title="Confirmar pago"
      onClose={onClose}
      width={ordering.open ? 'normal' : 'columns'}
      ignoresBackdrop
    >
      <div className="pb-5 empty:hidden">
        <OpenPurchase ordering={ordering} />
      </div>
      {!ordering.open && (
        <>
          <DialogColumns
            aside={
              <div
                // Scrolled into sight when the buyer returns from their bank: their money may be on its way.
                data-restored={advice !== '' || undefined}
                className="md:rounded-card md:border md:border-line md:bg-raised md:p-5"
              >
                {summary}
              </div>
            }
          >
            {isBlocked ? (
              <Obstacles {...{ changed }} obstacles={advice ? [...obstacles, advice] : obstacles} />
            ) : isFree ? (
              <p className="text-soft">No tienes que pagar nada.</p>
            ) : (
              <Methods {...{ payment, reference, onBuyFires }} />
            )}
          </DialogColumns>
          <DialogFooter className="grid items-center gap-3 md:grid-cols-2 md:gap-x-8">
            <div className="col-span-full grid gap-2 empty:hidden">
              <PriceChanges changes={payment.priceChanges} atMost={2} />
              <RateNotice {...{ payment, paymentRates }} />
            </div>
            {!isBlocked && !isFree && <Tally figures={figures} />}
            <div className="grid md:col-start-2">
              {lacksReference && figures.isComplete && !isBlocked && (
                <Button
                  look="plain"
                  size="small"
                  className="-mt-3 -mr-4 -mb-1 justify-self-end"
                  onClick={() => reference.current?.focus()}
                >
                  Falta la referencia bancaria
                </Button>
              )}
              <div className="flex gap-3 *:flex-1 *:px-3">
                <Button look="quiet" onClick={onClose}>
                  Cancelar
                </Button>
                <Button
                  isBusy={ordering.isRunning || payment.isReadingProof}
                  disabled={lacksReference || isBlocked}
                  onClick={handleCheckout}
                >
                  {ordering.isRunning ? 'Enviando...' : 'Confirmar pedido'}
                </Button>
              </div>
            </div>
          </DialogFooter>
        </>
      )}
      {children}
      <SignInOnTheSpot />
    </Dialog>
  )
}

/**
 * Lists one set of fields per payment line, with a button that adds a line as long as there are
 * fewer lines than methods. It is rendered only when the order is neither blocked nor free.
 */
function Methods({
  payment,
  reference,
  onBuyFires,
}: Pick<PaymentModalProps, 'payment' | 'onBuyFires'> & {
  reference: RefObject<HTMLInputElement | null>
}) {
  const { methods, lines } = payment
  // Worked out anew on each render from the typed data and the store's current methods, so the
  // warning follows both. Its label names the method in the title.
  const lost = lostTransfer(payment.data, methods)
  // Adds a line for the first method, in the store's order, that no line uses yet. With lines for
  // the first and third of three methods, the second is taken.
  const addLine = () => {
    // The assertion holds because the button is shown only while there are fewer lines than
    // methods: at least one method is then without a line. Showing the button under another
    // condition would break this.
    const free = methods.find(({ id }) => !lines.some(({ method }) => method === id))!
    const id = Math.max(0, ...lines.map((line) => line.id)) + 1
    // A new array is passed instead of pushing to the old one, which belongs to the payment's
    // state. The new line has no amount yet.
    payment.change({ lines: [...lines, { id, method: free.id }] })
  }
  return (
    <>
      {methods.length === 0 && (
        <Notice tone="warning">Esta tienda no tiene métodos de pago disponibles.</Notice>
      )}
      {lost && (
        <Notice tone="warning" title={`La tienda ya no recibe «${lost.label}»`}>
          ¿Ya enviaste el dinero? Escríbele antes de pagar de otra forma.
        </Notice>
      )}
      {lines.map((line) => (
        <PaymentLineFields key={line.id} {...{ line, payment, reference, onBuyFires }} />
      ))}
      {lines.length < methods.length && (
        <Button look="quiet" icon={<Plus />} onClick={addLine}>
          Añadir método de pago
        </Button>
      )}
      {payment.displayCurrencies.includes('fires') && <ChangeInFires payment={payment} />}
    </>
  )
}

/** How much of the total is covered. It stays in sight, because all fields here lead to it. */
function Tally({ figures }: Pick<Payment, 'figures'>) {
  // A colour applies only above zero, so a settled remainder looks like plain text. What is paid
  // has no colour at all.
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

/**
 * Lets the buyer take their change as fires. The rate is fires per dollar: 1.50 of change at a
 * rate of 100 is offered as 150. It is disabled without change, and for visitors, as there is no
 * user whose wallet could receive them. The choice lives in the payment's data and isn't reset
 * here when the change drops to 0; only the hint disappears.
 */
function ChangeInFires({ payment }: { payment: Payment }) {
  const { user } = useAuth()
  const { data, figures, rates, change } = payment
  return (
    <Checkbox
      label={`Convertir el cambio (${formatCount(figures.change * rates.fires)} 🔥) en Fuegos para mi billetera`}
      hint={
        data.givesChangeInFires &&
        figures.change > 0 &&
        'Los recibes cuando la tienda confirme tu pago.'
      }
      checked={data.givesChangeInFires}
      disabled={figures.change === 0 || !user}
      onChange={(givesChangeInFires) => change({ givesChangeInFires })}
    />
  )
}
