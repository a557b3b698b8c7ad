/*
 * Draws one line of the invoice with its fields, its total, hints on what is still lacking and,
 * when expanded, a panel with more options. Costs, totals and warnings are worked out anew from
 * the line and the rate at each render, by the functions in the costs and lines modules. Edits go
 * the other way as patches, sent to the form under the line's key. The column widths are shared
 * with the table that draws the titles, so that both line up.
 */
import { ChevronDown, ChevronUp, Trash2 } from 'lucide-react'
import { formatAmount, formatUsd } from '@/core/format'
import { measureOf } from '@/store/stock/stockUnits'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { IconButton } from '@/ui/IconButton'
import { QuantityField } from '../inventory/QuantityField'
import { quantityText } from '../shopping/shoppingRules'
import {
  calculateLineSubtotal,
  lacksCost,
  offeredUnpricedAt,
  type Rate,
  resolveUnitCosts,
  shownCosts,
  type Taxes,
  typedCost,
  vatOf,
} from './costs'
import { LineGoods } from './LineGoods'
import { LinePanel } from './LinePanel'
import {
  countedByOptions,
  goodsUnitOf,
  isInPackages,
  lacksVariants,
  LINE_UNITS,
  type LinePatch,
  packageSizeOf,
  type PurchaseInvoiceLine,
  quantityOf,
  UNLINKED,
  without,
} from './lines'
import type { LineProps } from './usePurchaseInvoiceForm'

const KINDS = [
  { value: 'product', label: 'Prod' },
  { value: 'ingredient', label: 'Ing' },
] as const

/**
 * Cells fall into the tracks by their order, so the tracks must match the cells: nine with a VAT
 * field, eight without, the last for the buttons. Both class names are written out whole because
 * Tailwind finds classes by reading the source text; one pieced together at run time would get no
 * style.
 */
export const lineColumns = (taxMode: Taxes['taxMode']) =>
  taxMode === 'per_line'
    ? '@4xl:grid-cols-[5.5rem_minmax(10.5rem,1fr)_5.75rem_5.25rem_minmax(5.5rem,6.5rem)_minmax(5.5rem,7rem)_3.5rem_minmax(4.5rem,5.5rem)_5.5rem]'
    : '@4xl:grid-cols-[5.5rem_minmax(10.5rem,1fr)_5.75rem_5.25rem_minmax(5.5rem,6.5rem)_minmax(5.5rem,7rem)_minmax(4.5rem,5.5rem)_5.5rem]'

/**
 * The row holds no state of its own: the form knows which lines are expanded, and removing a line
 * filters the draft's lines by key.
 */
export function PurchaseLineRow({ form, line, number }: LineProps & { number: number }) {
  const { draft, rate } = form
  const isExpanded = form.isExpanded(line)
  const update = (patch: LinePatch) => form.updateItem(line.key, patch)
  // The currency that wasn't typed follows the rate. With $2 typed at a rate of 40 the other field
  // shows 80.00; if the rate becomes 50 it shows 100.00, and the typed 2 stays.
  const shown = shownCosts(line, rate)
  const hasOwnVat = draft.taxMode === 'per_line'
  // VAT is added here only when lines have their own: 10 units at $2 with 16% show $23.20. In
  // global mode the same line shows $20.00, and the tax appears in the summary alone.
  const total = calculateLineSubtotal(line, rate).usd * (1 + (hasOwnVat ? vatOf(line, draft) : 0))
  // Null means there is nothing to warn about, while 0 is a real answer: a linked product without
  // any positive price. That is why it is compared with null below and not tested for truth.
  const unpricedAt = offeredUnpricedAt(line, rate)
  const [typed, counted] = [quantityOf(line), countedByOptions(line)]
  // An entry is either a text or false, and the false ones are skipped when drawn. The texts
  // differ from each other, so they can serve as keys. Clicking one opens the panel but never
  // closes it, hence the isExpanded test before the toggle.
  const lacks = [
    lacksVariants(line) && 'Indica cuántas compraste de cada variante',
    counted !== null &&
      `Entrarán ${quantityText(counted)}, no ${quantityText(typed)}: revisa las variantes`,
    unpricedAt !== null && `Ponle precio, o se venderá a ${formatUsd(unpricedAt)}`,
  ]

  // In a narrow container the row becomes a bordered card with visible labels; in a wide one the
  // labels are left to screen readers, as the table has titles. Changing the kind spreads UNLINKED
  // first, so that the new kind wins over anything in it. An empty unit is shown as 'unit' without
  // being written to the line, and the cost's note likewise reads 'por unidad' for both, but 'por
  // kg' for kg.
  return (
    <div
      role="group"
      aria-label={`Línea ${number}`}
      className="grid grid-cols-1 gap-2 rounded-card border-line @max-4xl:border @max-4xl:p-3"
    >
      <div
        className={cx(
          'grid grid-cols-[6rem_1fr_1fr] items-start gap-2 @4xl:[&_label]:sr-only @4xl:[&_select]:pr-8 @4xl:[&_select]:pl-3',
          // On a tablet, six digits of bolívares only fit in this size.
          '@4xl:@max-5xl:[&_input]:text-[0.875rem]',
          lineColumns(draft.taxMode),
        )}
      >
        <SelectField
          label="Tipo"
          options={KINDS}
          value={line.kind}
          onChange={(kind) => update({ ...UNLINKED, kind })}
        />
        <div className="min-w-0 @max-4xl:col-span-2">
          <LineGoods form={form} line={line} />
        </div>
        <div className="grid gap-2">
          <QuantityField
            label="Cant"
            placeholder="0"
            unit={line.unit}
            value={line.quantity}
            onChange={(quantity) => update({ quantity })}
          />
          {isInPackages(line) && (
            <QuantityField
              label="Unidades por paquete"
              isLabelHidden
              placeholder="Uds/Paq"
              unit={goodsUnitOf(line)}
              value={line.unitsPerPackage}
              onChange={(unitsPerPackage) => update({ unitsPerPackage })}
            />
          )}
        </div>
        <SelectField
          label="Unid"
          options={LINE_UNITS}
          value={line.unit || 'unit'}
          onChange={(unit) => update({ unit })}
        />
        <MoneyField
          isCompact
          label="Costo $"
          placeholder="$"
          aside={`por ${line.unit.replace(/^(unit)?$/, 'unidad')}`}
          decimals={4}
          value={shown.usd}
          onChange={(cost) => update(typedCost('usd', cost, rate))}
        />
        <MoneyField
          isCompact
          label="Costo Bs"
          placeholder="Bs"
          className={hasOwnVat ? '@max-4xl:col-span-2' : '@max-4xl:col-span-3'}
          value={shown.ves}
          onChange={(cost) => update(typedCost('ves', cost, rate))}
        />
        {hasOwnVat && (
          <MoneyField
            isCompact
            label="IVA %"
            placeholder="0"
            value={line.taxRate}
            onChange={(taxRate) => update({ taxRate })}
          />
        )}
        <p className="flex h-12 items-center gap-2 font-bold @max-4xl:col-span-2 @4xl:justify-end">
          <span className="text-note font-medium text-soft @4xl:sr-only">Total $</span>
          {total > 0 ? formatUsd(total) : '-'}
        </p>
        <div className="flex h-12 items-center justify-end">
          <IconButton
            isPlain
            label="Más opciones"
            aria-expanded={isExpanded}
            icon={isExpanded ? <ChevronUp /> : <ChevronDown />}
            onClick={() => form.toggleExpanded(line)}
          />
          <IconButton
            isPlain
            label="Eliminar línea"
            icon={<Trash2 />}
            onClick={() => form.change({ lines: without(draft.lines, line.key) })}
          />
        </div>
      </div>
      <PackageHint line={line} rate={rate} />
      {lacksCost(line, rate) && (
        <p className="text-note text-coin">Sin costo en $ no entra al inventario</p>
      )}
      {lacks.map(
        (lack) =>
          lack && (
            <Button
              key={lack}
              look="plain"
              size="small"
              className="-ml-4 justify-self-start"
              onClick={() => isExpanded || form.toggleExpanded(line)}
            >
              {lack}
            </Button>
          ),
      )}
      {isExpanded && <LinePanel form={form} line={line} />}
    </div>
  )
}

/**
 * Sums up a line bought in packages. Three packages of 12 at $6 each, with a rate of 40, give 36
 * in total and a cost of $0.50 / 20 Bs per unit.
 */
function PackageHint({ line, rate }: { line: PurchaseInvoiceLine; rate: Rate }) {
  const [packages, each] = [quantityOf(line), packageSizeOf(line)]
  // Without a number of packages or a size there is nothing to sum up, and a size of zero would be
  // divided by below.
  if (!isInPackages(line) || !packages || !each) return null
  const { usd, ves } = resolveUnitCosts(line, rate)
  // The line's cost is for a whole package, so it is divided by the size. A currency without a
  // positive cost is left out: dollars typed while the rate is unknown show no bolívares.
  const costs = [usd > 0 && formatUsd(usd / each), ves > 0 && `${formatAmount(ves / each)} Bs`]
  const cost = costs.filter(Boolean).join(' / ')
  const unit = goodsUnitOf(line)
  return (
    <p className="text-note text-accent">
      📦 {quantityText(packages)} paq. x {quantityText(each, measureOf(unit) ? unit : 'uds.')} ={' '}
      {quantityText(packages * each)} total
      {cost && <span className="ml-3 inline-block text-soft">Cost/ud: {cost}</span>}
    </p>
  )
}
