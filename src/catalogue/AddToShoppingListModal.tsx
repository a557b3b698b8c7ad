/*
 * Puts one product or ingredient on the store's shopping list, with a proposed quantity and
 * supplier. For a product it first reads the purchase history, which feeds the suggestion card,
 * the starting values and the choice of supplier; an ingredient goes on with an empty history.
 * Sending turns the typed text into a line and hands it to `adding`, which also decides whether
 * the fields are closed and whether the form is ready. The active list is read only to warn of
 * lines with the same name.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatDate } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { ClosableFields, Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import type { DashboardDialogProps } from '@/store/dashboard'
import { purchaseQueries } from '@/store/stock/purchaseQueries'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { SelectField } from '@/ui/fields/SelectField'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { quantityIn, typedQuantity } from './inventory/quantities'
import { QuantityField } from './inventory/QuantityField'
import { shoppingQueries } from './shopping/queries'
import {
  nameOf,
  priceExtremes,
  proposedQuantity,
  quantityOf,
  quantityText,
} from './shopping/shoppingRules'
import { useAddLine } from './shopping/useAddLine'
import type { PurchaseSuggestion, SupplierPrice } from './shoppingRecords'

/**
 * Gives false, not a text, for a cost that `toNumber` can't read, so callers can put `-` in its
 * place or filter it out. The comparison is with null because a cost of 0 is a real cost and would
 * fail a plain truth test.
 */
const costText = (cost: unknown) => toNumber(cost, null) !== null && `${formatAmount(cost)} USD`

export function AddToShoppingListModal({
  dashboard: { store },
  payload: item,
  isOpen,
  onClose,
}: DashboardDialogProps<'addToShoppingList'>) {
  const isProduct = item.type === 'product'
  // Only products have a suggestion to read, so for an ingredient the query stays disabled and its
  // data isn't used.
  const read = useQuery({ ...shoppingQueries.suggestion(store.id, item.id), enabled: isProduct })
  // Undefined means that the history hasn't arrived, and the card then says that it is
  // calculating. An ingredient gets an empty object instead, as it would otherwise wait for a read
  // that never starts.
  const history: PurchaseSuggestion | undefined = isProduct ? read.data : {}
  const quantity = history && proposedQuantity(item, history)
  const bestId = history?.best_supplier?.supplier_id
  const { data: storeSuppliers } = useQuery(purchaseQueries.suppliers(store.id))
  // The suppliers of the history come first because they carry prices. If there are none, or the
  // history isn't there yet, all suppliers of the store are offered in the same shape but without
  // a cost. An empty list counts as none, hence the test of `length`.
  const suppliers: SupplierPrice[] | undefined = history?.suppliers_prices?.length
    ? history.suppliers_prices
    : storeSuppliers?.map(({ id, name }) => ({ supplier_id: id, supplier_name: name }))

  const { data: list } = useQuery(shoppingQueries.active(store.id))
  // Lines are matched by name, not by id, so an item that was renamed after it was listed isn't
  // recognised. Until the list arrives the result is empty and no warning shows.
  const listed = list?.items.filter((line) => nameOf(line) === item.name) ?? []

  const adding = useAddLine(store.id, item.id, onClose)
  const form = useForm({
    initial: { quantity: typedQuantity(quantity), supplierId: String(bestId ?? '') },
    // The form holds text, so the quantity is parsed with the item's unit, and one that isn't
    // positive is sent as 1. At most one of `product_id` and `ingredient_id` is filled, according
    // to the item's type.
    send: (values) => {
      const chosen = suppliers?.find(({ supplier_id }) => sameId(supplier_id, values.supplierId))
      return adding.run({
        item_name: item.name,
        item_type: item.type,
        quantity: positive(quantityIn(values.quantity, item.unit)) ?? 1,
        unit: item.unit || null,
        suggested_supplier_id: chosen?.supplier_id ?? bestId ?? null,
        product_id: isProduct ? item.id : null,
        ingredient_id: item.type === 'ingredient' ? item.id : null,
      })
    },
    isReady: adding.open === undefined,
    dropsWork: true,
  })

  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={item.name || 'Producto'}
      note="Agregar a lista de compras"
      isBusy={form.isSending}
    >
      <Form form={form}>
        <p className="text-note text-soft">
          Tipo: {item.type} · Stock: {quantityText(item.stock, item.unit)}
        </p>
        <Card className="grid gap-1.5">
          <h3 className="font-bold">Sugerencia</h3>
          {history ? (
            <Suggestion {...history} suggested_quantity={quantity} />
          ) : (
            <p className="text-soft">Calculando sugerencia...</p>
          )}
        </Card>
        {/* Names what is already on the list: no screen can take a line off it. */}
        {listed.length > 0 && (
          <Notice tone="warning">
            Ya está en la lista:{' '}
            {listed.map((line) => quantityText(quantityOf(line), line.unit)).join(' y ')}.
          </Notice>
        )}
        <ClosableFields isClosed={adding.isClosed}>
          <QuantityField
            label={item.unit ? `Cantidad (${item.unit})` : 'Cantidad'}
            sign={item.unit}
            placeholder="Ej: 5"
            unit={item.unit}
            {...form.field('quantity')}
          />
          {suppliers && suppliers.length > 0 && (
            <SupplierChoice suppliers={suppliers} {...form.field('supplierId')} />
          )}
        </ClosableFields>
        <OpenOutcome of={adding}>
          {(line) => `Agregar ${quantityText(line.quantity, line.unit)} a la lista.`}
        </OpenOutcome>
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>Agregar a lista</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}

/**
 * Copes with a history in which everything is missing: for an ingredient only the quantity and
 * `N/D` as supplier remain. The caller sets `suggested_quantity` after spreading the history, so
 * the figure shown is the one the form proposes and not the one in the history.
 */
const Suggestion = ({
  suggested_quantity,
  best_supplier,
  last_purchase: last,
  suppliers_prices: prices,
}: PurchaseSuggestion) => (
  <>
    <p>
      Cantidad sugerida: <strong>{quantityText(suggested_quantity)}</strong>
    </p>
    <p>Proveedor sugerido: {best_supplier?.supplier_name || 'N/D'}</p>
    {last && (
      <p className="text-note text-soft">
        Última compra: {formatDate(last.invoice_date)} · {quantityText(last.quantity)} uds @{' '}
        {costText(last.unit_cost_usdt) || '-'}
      </p>
    )}
    {prices && prices.length > 0 && (
      <>
        <h4 className="mt-1 text-note font-semibold text-soft">Proveedores recientes</h4>
        <Figures
          figures={prices.map(({ supplier_name, unit_cost_usdt }) => ({
            label: supplier_name || 'Proveedor',
            value: costText(unit_cost_usdt) || '-',
          }))}
        />
        <p className="text-note text-faint">
          En el selector de proveedor, el más económico se resalta en verde y el más costoso en
          rojo.
        </p>
      </>
    )}
  </>
)

function SupplierChoice({
  suppliers,
  ...field
}: {
  /**
   * The value is the supplier's id as text, since that is what the options and the form hold.
   */
  suppliers: SupplierPrice[]
  value: string
  onChange: (value: string) => void
}) {
  const { cheapest, dearest } = priceExtremes(suppliers)
  // Compares by identity, so `priceExtremes` has to return entries of this very array and not
  // copies. An entry that was both cheapest and dearest would be marked as cheapest, because that
  // test comes first.
  const markOf = (one: SupplierPrice) => {
    if (one === cheapest) return { words: ' (más económico)', className: 'text-good' }
    if (one === dearest) return { words: ' (más costoso)', className: 'text-bad' }
    return { words: '', className: 'text-ink' }
  }
  return (
    <SelectField
      label="Proveedor para este ítem"
      placeholder="Sin proveedor específico"
      options={suppliers.map((one) => {
        const { words, className } = markOf(one)
        const parts = [one.supplier_name || 'Proveedor', costText(one.unit_cost_usdt)]
        // A missing cost is false and drops out, which leaves the name without a dangling dash.
        // With a cost, the cheapest reads as name, ` - `, amount, then ` (más económico)`.
        const label = parts.filter(Boolean).join(' - ') + words
        return { value: String(one.supplier_id), label, className }
      })}
      className={cx(
        sameId(cheapest?.supplier_id, field.value) && '[&_select]:font-bold [&_select]:text-good',
        sameId(dearest?.supplier_id, field.value) && '[&_select]:font-bold [&_select]:text-bad',
      )}
      {...field}
    />
  )
}
