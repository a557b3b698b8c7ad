/*
 * Draws one payment line and turns what the buyer does into changes of the shared `payment` state;
 * it keeps none of its own. Amounts are stored by method, not by line, and the chosen method
 * decides the currency, the instructions and the proof that are shown. An amount can be typed or
 * filled in from what the other lines leave open. Entering a transfer reference or a hash goes
 * through `prove`, which fixes the amount as it stands.
 */
import type { RefObject } from 'react'
import { formatAmount, formatCount } from '@/core/format'
import { wholeFires } from '@/core/money/fiat'
import { useAuth } from '@/core/session/session'
import { CURRENCIES } from '@/store/money/currencies'
import { amountFor } from '@/store/money/tender'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { FiresBalance } from './FiresBalance'
import { type PaymentData, paymentFigures, type PaymentLine } from './payment'
import { PaymentInstructions } from './PaymentInstructions'
import { CashProof, TransferReference } from './PaymentProofs'
import type { Payment } from './usePayment'

/**
 * Keyed by the method's currency, not its id, so methods that share a currency share a label.
 */
const AMOUNT_LABELS = { ves: 'Monto en Bs', usdt: 'Monto en USD', fires: 'Monto en Fuegos' }

/** One way to pay: the part of the total that it covers, and the proof that it asks for. */
export function PaymentLineFields({
  line,
  payment,
  reference,
  onBuyFires,
}: {
  line: PaymentLine
  payment: Payment
  /** The field for the bank's reference, wherever it is shown. */
  reference: RefObject<HTMLInputElement | null>
  onBuyFires: () => void
}) {
  const { user } = useAuth()
  const { data, methods, lines, figures, rates, cap, change } = payment
  // The line's method has to be among the offered ones: `!` only quiets the type checker, and the
  // next line would throw without a match.
  const method = methods.find(({ id }) => id === line.method)!
  const { id, currency, comesWith, proof, instructions } = method
  // A cap of 0 means that nothing in the order can be paid with Fires. The field is then disabled
  // and shown empty, even if an amount is still stored.
  const isClosed = id === 'fires' && cap === 0
  // Also decides whether this line can be removed: with no others there is no such button, so at
  // least one way to pay remains.
  const others = lines.filter((other) => other.id !== line.id)

  // Fires above the cap are lowered at once: with a cap of 300, typing "500" stores "300".
  // `insertedFor` is the total that an amount was filled in for. Typing passes none, which clears
  // the mark, so the amount is the buyer's own from then on.
  const setAmount = (text: string, insertedFor?: number) => {
    const isTooMuch = id === 'fires' && Number(text) > cap
    change({
      amounts: { ...data.amounts, [id]: isTooMuch ? String(cap) : text },
      inserted: { ...data.inserted, [id]: insertedFor },
    })
  }
  const payRest = () => {
    const { amounts } = data
    const { total } = figures
    // Counted from the other lines only, so this line's amount is replaced, not added to. With a
    // total of 20, 12 on another line and 5 here, the remainder is 8, not 3.
    const { remaining } = paymentFigures({ lines: others, amounts }, { total, rates, cap })
    // The remainder is converted for this method first. The total goes along to mark the amount as
    // inserted for it.
    setAmount(amountFor(method, remaining, { rates, cap }), total)
  }

  /** With a proof, the amount on the screen counts as sent: it no longer changes with the total. */
  const prove = (entered: Partial<PaymentData>) =>
    change({ ...entered, amounts: data.amounts, inserted: { ...data.inserted, [id]: undefined } })

  // The select leaves out methods taken by other lines: as amounts are stored by method, two lines
  // with the same one would share a single amount.
  return (
    <div className={cx('grid gap-4', others.length > 0 && 'rounded-card border border-line p-4')}>
      <div className="flex items-end gap-1">
        <SelectField
          label="Método de pago"
          className="flex-1"
          value={id}
          options={methods
            .filter((option) => !others.some((other) => other.method === option.id))
            .map((option) => ({ value: option.id, label: option.label }))}
          onChange={(chosen) =>
            change({
              lines: lines.map((known) =>
                known.id === line.id ? { ...known, method: chosen } : known,
              ),
            })
          }
        />
        {others.length > 0 && (
          <Button look="plain" onClick={() => change({ lines: others })} className="-mr-3">
            Quitar
          </Button>
        )}
      </div>
      <MoneyField
        label={AMOUNT_LABELS[currency]}
        sign={CURRENCIES[currency].sign}
        className="max-md:mt-1.5"
        decimals={id === 'fires' ? 0 : 2}
        placeholder={id === 'fires' ? '0' : undefined}
        disabled={isClosed}
        value={isClosed ? '' : (data.amounts[id] ?? '')}
        onChange={setAmount}
        hint={hintOf(payment, id, Boolean(user))}
        labelEnd={
          <Button
            look="plain"
            size="small"
            disabled={isClosed}
            onClick={payRest}
            className={figures.isComplete || isClosed ? '-mr-4' : 'tint mb-2.5 min-h-8! px-3!'}
          >
            Insertar monto total
          </Button>
        }
      />
      {id === 'fires' && !isClosed && (
        <FiresBalance missing={payment.missingFires} onBuy={onBuyFires} />
      )}
      {instructions && (
        <PaymentInstructions
          text={instructions}
          leftWith={data.leftWith?.[id]}
          onCopy={() => change({ copied: id })}
        />
      )}
      {!instructions && comesWith === 'acceptance' && (
        <p className="text-note text-coin">
          La tienda no ha dejado los datos para este pago. Pídeselos antes, o elige otro método.
        </p>
      )}
      {proof === 'proof_cash_bill_image_base64' && <CashProof payment={payment} />}
      {proof === 'transfer_reference' && (
        <TransferReference data={data} account={instructions} change={prove} field={reference} />
      )}
      {proof === 'usdt_tron_hash' && (
        <TextField
          label="Hash de transacción TRON (opcional)"
          placeholder="TXID..."
          autoComplete="off"
          value={data.usdtTronHash}
          onChange={(usdtTronHash) => prove({ usdtTronHash })}
        />
      )}
    </div>
  )
}

/**
 * Explains the figure beside the field: the exchange rate for a transfer in Bs, the limit or the
 * rate for Fires, and nothing for other methods.
 */
function hintOf(
  { rates, cap, figures, hasDeliveryFee }: Payment,
  method: PaymentLine['method'],
  isSignedIn: boolean,
) {
  if (method === 'bs_transfer') {
    return `Tasa referencial: 1 USD ≈ ${formatAmount(rates.bs)} Bs`
  }
  if (method !== 'fires') return undefined
  // Comes before the limits, and without the advice to sign in, because an account wouldn't help
  // here.
  if (cap === 0) return 'Ningún producto de tu pedido se vende en Fuegos.'
  // The reasons are tried in order, the delivery fee first. Without one, a total of 20 at 100
  // Fires per USD needs 2000: a cap of 1500 gives the note that not everything sells for Fires,
  // while a cap of 2000 covers it all and only the rate is shown.
  const most = `Pagan hasta ${formatCount(cap)} 🔥 de este pedido`
  // A higher amount is lowered while it is typed: without a reason, that looks like a broken field.
  const limit = hasDeliveryFee
    ? `${most}, no el delivery`
    : cap < wholeFires(figures.total * rates.fires)
      ? `${most}: no todo se vende en Fuegos`
      : `1 USD ≈ ${formatCount(rates.fires)} 🔥`
  return isSignedIn ? limit : `${limit}. Inicia sesión para pagar con Fuegos.`
}
