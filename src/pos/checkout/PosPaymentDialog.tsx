import { useQuery } from '@tanstack/react-query'
import { CircleAlert, CircleCheck, QrCode } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import { formatBs, formatCount, formatUsd } from '@/core/format'
import { PriceChanges } from '@/core/money/PriceChanges'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { pollCatalogue } from '@/store/pollCatalogue'
import type { Product, Store } from '@/store/records'
import { demandsOf, shortages } from '@/store/stock/stock'
import { TAKES_NO_ORDERS, takesOrders } from '@/store/storeTraits'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Checkbox } from '@/ui/fields/Toggles'
import { Dialog, DialogFooter, DialogPoint } from '@/ui/overlays/Dialog'
import { tillQueries } from '../queries'
import { holdsAllOf, without } from '../sale/cart'
import { DiscountLine } from '../sale/DiscountLine'
import { type Counter, type Sale, useSale } from '../sale/sale'
import { spokenPrice } from '../sale/spokenPrice'
import type { PosCartLine } from '../tillRecords'
import { CorrectedInvoice } from './CorrectedInvoice'
import { MissingRates } from './MissingRates'
import { OpenSale } from './OpenSale'
import { leftForLater, paymentOf, qrFiresTotal, qrRefusal } from './payment'
import { PaymentFields } from './PaymentFields'
import type { Checkout } from './useCheckout'

/** Hides a part of the footer while a phone's keyboard is open: all of it covers the field. */
const GIVES_WAY = 'max-md:[@media(height<36rem)]:group-has-[[inputmode]:focus]:hidden'

interface Paying {
  store: Store
  products: readonly Product[]
  counter: Counter
  checkout: Checkout
  isBoxOpen: boolean
  onConfirm: () => void
}

export function PosPaymentDialog({ isOpen, onClose, ...paying }: DialogControl & Paying) {
  const { checkout } = paying
  const close = () => {
    checkout.leave()
    onClose()
  }
  return (
    <Dialog
      isOpen={isOpen}
      onClose={close}
      title="Procesar Pago"
      width="columns"
      ignoresBackdrop
      isBusy={checkout.isRunning}
    >
      <Payment {...paying} onClose={close} />
    </Dialog>
  )
}

/** Names the sale's customer: a folded order hides them, and the customer of a dropped order is still set. */
function BuyerLine({ of: { selectedCustomer: chosen, customerName } }: { of: Sale }) {
  const named = customerName.trim()
  const known = chosen && (chosen.full_name || chosen.ci_full)
  if (!known && !named) return null
  return (
    <p className="text-note text-soft">
      Cliente: <b className="text-ink">{known || named}</b>
      {known && chosen.ci_full && chosen.ci_full !== known && ` (${chosen.ci_full})`}
      {known && named && !named.includes(known) && `, a nombre de ${named}`}
    </p>
  )
}

const takenOffSale =
  (products: readonly Product[]) =>
  ({ id, name, modifiers }: PosCartLine): string | never[] => {
    const product = products.find((one) => sameId(one.id, id))
    if (!product) return `Ya no está disponible: ${name}`
    const option = modifiers.find(
      (chosen) => !product.modifiers?.some((one) => sameId(one.id, chosen.id)),
    )
    return option ? `"${option.name}" ya no está disponible: ${name}` : []
  }

/**
 * The goods that are sold out. They are named before the customer's card is charged, as the
 * sale is refused with them.
 */
function missingIn({ cart, account, correction }: Sale, products: readonly Product[]): string[] {
  // Goods that a table already has, or that the corrected invoice gives back, need no stock.
  const wanted = without(without(cart, account.lines), correction?.terms?.lines ?? [])
  const demands = demandsOf(
    products,
    wanted.map((line) => ({ ...line, product_id: line.id })),
  )
  return [...new Set(wanted.flatMap(takenOffSale(products))), ...shortages(demands)]
}

/** A component of its own, so that it isn't computed again with each product that is rung up. */
function Payment({
  store,
  products,
  counter,
  checkout,
  isBoxOpen,
  onConfirm,
  onClose,
}: Paying & { onClose: () => void }) {
  const sale = useSale(counter)
  // The stock is read again while the payment is open: somebody may buy the last one online.
  // `lookAgain` makes the first read; `products` come from the same catalogue.
  useQuery({
    ...tillQueries.catalogue(store.slug),
    refetchOnMount: false,
    refetchInterval: pollCatalogue,
    notifyOnChangeProps: [],
  })
  const { rates } = checkout.terms
  const priceChanges = checkout.priceChangesIn(sale.saleKey)
  const { total, remaining, change, mayReturnFires, takesFires } = paymentOf(sale, checkout.terms)
  const isDeliveryApart =
    takesFires && sale.delivery !== null && sale.delivery.fee > 0 && !qrRefusal(sale, rates)
  // A table's guests who have already eaten can always pay.
  const isOwed = holdsAllOf(sale.account.lines, sale.cart)
  // A sale that was sent may have taken its goods off the stock already.
  const missing = checkout.isRunning || checkout.open ? [] : missingIn(sale, products)
  const later = leftForLater(sale)
  const isMissing = remaining > 0 && later === 0
  const inFires = (dollars: number) =>
    rates.fires === null ? null : `${formatCount(dollars * rates.fires)} Fires`

  const confirmOnEnter = ({ key, target, repeat }: KeyboardEvent) => {
    if (key === 'Enter' && !repeat && target instanceof HTMLInputElement) onConfirm()
  }

  return (
    <div className="group grid grid-cols-1 gap-x-10 gap-y-3 md:grid-cols-[1.2fr_1fr] md:grid-rows-[auto_1fr]">
      <div className="grid content-start gap-3 md:col-start-2">
        <DialogPoint className="flex flex-wrap items-baseline gap-x-3 text-note text-soft">
          <span className="basis-full">Total a Pagar </span>
          <b className="text-title text-ink">{formatUsd(total)} </b>
          {rates.bs !== null && (
            <b className="ml-auto text-title text-ink">{formatBs(total * rates.bs)} </b>
          )}
          {rates.fires !== null && (
            <span className="basis-full text-right">• {inFires(total)}</span>
          )}
        </DialogPoint>
        {/* The payment covers the row of tables, so it names the table: another is one tap beside. */}
        {sale.account.lines.length > 0 && (
          <p className="text-note text-soft">
            Cuenta de <b className="text-ink">{sale.table_label}</b>
          </p>
        )}
        <BuyerLine of={sale} />
        <DiscountLine of={sale} />
        <CorrectedInvoice {...{ sale, counter }} />
        <MissingRates rates={rates} />
        {!isOwed && !takesOrders(store) && <Notice tone="warning">{TAKES_NO_ORDERS}</Notice>}
        {missing.map((text) => (
          <Notice key={text} tone="warning">
            {text}
          </Notice>
        ))}
        {/* Outside the footer: a long list of new prices there covers the fields on a phone. */}
        <PriceChanges changes={priceChanges} />
      </div>
      {/* Nothing can be changed between a payment and its answer. */}
      <div
        role="presentation"
        inert={checkout.isRunning}
        onKeyDown={confirmOnEnter}
        className="min-w-0 md:col-start-1 md:row-span-2 md:row-start-1"
      >
        <PaymentFields {...{ counter, checkout }} />
      </div>
      <DialogFooter className="grid content-end gap-2 border-line max-md:border-t max-md:pt-3 max-md:pb-2 md:ml-0 md:pl-0">
        <OpenSale of={checkout} />
        {/* A colleague may have closed the box while the payment was open. */}
        {!isBoxOpen && (
          <div role="status" className="flex items-center gap-2 font-semibold text-bad">
            <CircleAlert className="size-5" />
            La caja está cerrada
            <Button
              look="quiet"
              size="small"
              className="ml-auto"
              disabled={checkout.isRunning}
              onClick={onConfirm}
            >
              Abrir caja
            </Button>
          </div>
        )}
        {change > 0 && (
          <dl className="grid grid-cols-[auto_1fr] items-baseline gap-x-3 text-body font-semibold [&>dd]:text-right">
            <dt>Cambio</dt>
            <dd className="text-title">{spokenPrice(change, rates)}</dd>
            <dt className={GIVES_WAY}>Cambio en USD</dt>
            <dd className={cx('text-title', GIVES_WAY)}>{formatUsd(change)}</dd>
            {rates.fires !== null && (
              <>
                <dt className={cx('text-note font-normal text-soft', GIVES_WAY)}>
                  Cambio en Fires
                </dt>
                <dd className={cx('text-note', GIVES_WAY)}>{inFires(change)}</dd>
              </>
            )}
          </dl>
        )}
        {mayReturnFires && (
          <div className={cx('flex items-center justify-between gap-3', GIVES_WAY)}>
            <p className="text-note text-soft">
              <b className="block text-ink">Dar vuelto en Fires</b>
              Se acreditarán aproximadamente {inFires(change)} al cliente.
            </p>
            <Checkbox
              label="Activar"
              checked={sale.giveChangeInFires}
              className="shrink-0"
              onChange={(giveChangeInFires) => counter.change({ giveChangeInFires })}
            />
          </div>
        )}
        <p
          className={cx(
            'flex items-center gap-2 font-semibold',
            isMissing ? 'text-bad' : 'text-good',
            change > 0 && GIVES_WAY,
          )}
        >
          {isMissing ? <CircleAlert className="size-5" /> : <CircleCheck className="size-5" />}
          {later > 0 ? 'Queda por pagar' : 'Restante en USD'}{' '}
          <b className={cx('ml-auto', change === 0 && 'text-title')}>
            {formatUsd(later || remaining)}
          </b>
        </p>
        <div className="flex gap-3">
          <Button look="quiet" disabled={checkout.isRunning} onClick={onClose}>
            Cancelar
          </Button>
          <Button
            className="flex-1"
            // While money is missing, the second half of a double tap on "Pagar" only says so.
            data-quick={isMissing || undefined}
            aria-keyshortcuts="F9"
            isBusy={checkout.isRunning}
            disabled={!isBoxOpen}
            onClick={onConfirm}
          >
            Confirmar Pago
          </Button>
        </div>
        <Button
          look="plain"
          size="small"
          icon={<QrCode />}
          disabled={!isBoxOpen || !takesFires || checkout.isRunning}
          onClick={() => void checkout.startQrSale()}
        >
          Crear pago QR (Fires)
        </Button>
        {isDeliveryApart && (
          <p className="text-center text-note text-soft">
            El link pide {formatCount(qrFiresTotal(sale, rates))} Fires. El delivery lo cobra el
            transportista con «Factura QR».
          </p>
        )}
      </DialogFooter>
    </div>
  )
}
