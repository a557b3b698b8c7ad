/*
 * Builds the columns for the two tables of the full inventory. `ingredientColumns` and
 * `productColumns` both spread `stockColumns`, which is told through `countedOf` where a row keeps
 * its counted stock, as the two kinds use different fields. The columns hold no state of their
 * own: edits go to the `corrections` passed in, so the lists have to be built again on a render
 * for cells to see which one is open or being saved.
 */
import { formatAmount, formatDecimals } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { positive, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { Dashboard } from '@/store/dashboard'
import type { Product } from '@/store/records'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { measureOf, STOCK_UNITS } from '@/store/stock/stockUnits'
import { Badge } from '@/ui/Badge'
import { SelectField } from '@/ui/fields/SelectField'
import type { Column } from '@/ui/lists/DataTable'
import { Photo } from '@/ui/Photo'
import { CorrectableFigure } from './CorrectableFigure'
import { withUnit } from './quantities'
import { ShortageMark } from './ShortageMark'
import { availableStock, shortageOf } from './stockRows'
import type { Corrections } from './useCorrections'

/**
 * Spread into the cost, rate and price columns, so that these are treated alike in both tables.
 */
const detail = { isNumber: true, isOffCards: true }

/** The columns on stock that both tables have. */
const stockColumns = <Row extends Ingredient>(
  corrections: Corrections,
  countedOf: (row: Row) => unknown,
  unitOf?: (row: Row) => Row['unit'],
): Column<Row>[] => [
  { title: 'Stock real', isNumber: true, cell: (row) => withUnit(countedOf(row), unitOf?.(row)) },
  {
    title: 'Stock override',
    isNumber: true,
    // An override counts only above zero, here as in `availableStock`, so saving 0 takes it away
    // again. The dash stays inside the editable cell, as that is where a first override is
    // entered.
    cell: (row) => (
      <CorrectableFigure {...{ row, corrections }} field="override_stock">
        {positive(row.override_stock) ? (
          <b className="text-accent">{withUnit(row.override_stock, unitOf?.(row))}</b>
        ) : (
          '-'
        )}
      </CorrectableFigure>
    ),
  },
  {
    title: 'Stock disponible',
    isNumber: true,
    isMain: true,
    // The mark and the figure come from the same rule. With 12 counted, an override of 3 and an
    // alert at 5, the cell shows 3 with a warning, since 3 is not above 5. Without the override it
    // shows 12 and no mark.
    cell: (row) => (
      <>
        <ShortageMark of={shortageOf(row)} />
        {formatAmount(availableStock(row))}
      </>
    ),
  },
  {
    title: 'Mínimo alerta',
    isNumber: true,
    cell: (row) => (
      <CorrectableFigure {...{ row, corrections }} field="min_stock_alert">
        {formatAmount(row.min_stock_alert)}
      </CorrectableFigure>
    ),
  },
]

/** A cost for each unit; for kilograms and litres also for each gram and millilitre. */
function costIn(currency: string, decimals: number, cost: number, unit: Ingredient['unit']) {
  const parts = measureOf(unit)?.parts ?? 1
  return (
    <span className="text-note">
      {formatDecimals(cost, decimals)} {unit ? `${currency}/${unit}` : currency}
      {parts > 1 && (
        <span className="block text-soft">
          {formatDecimals(cost / parts, decimals + 2)} {currency}/base
        </span>
      )}
    </span>
  )
}

export function ingredientColumns(
  { vesPerUsdt }: Dashboard,
  corrections: Corrections,
): Column<Ingredient>[] {
  // The rate of the ingredient's own purchase goes before the dashboard's. The result can still be
  // empty when neither is known, so the cells below handle that case.
  const rateOf = (row: Ingredient) => positive(row.purchase_rate_usdt) ?? vesPerUsdt
  return [
    { title: 'Nombre', cell: ({ name }) => name },
    {
      title: 'Unidad',
      isOffCards: true,
      // A choice is saved at once, without the open and close steps of the figures. The field is
      // disabled while its own save runs, so a second choice can't overtake the first. A row
      // without a unit shows as "unit", but nothing is stored until staff choose.
      cell: ({ id, name, unit }) => (
        <SelectField
          isLabelHidden
          label={`Unidad de ${name ?? ''}`}
          className="w-36 [&_select]:min-h-10 [&_select]:pr-8 [&_select]:pl-2.5 [&_select]:text-note"
          options={STOCK_UNITS}
          value={unit || 'unit'}
          disabled={!corrections.isAllowed || corrections.isSaving({ id, field: 'unit' })}
          onChange={(next) => corrections.save({ id, field: 'unit' }, next)}
        />
      ),
    },
    ...stockColumns<Ingredient>(
      corrections,
      (row) => row.current_stock,
      (row) => row.unit,
    ),
    {
      ...detail,
      title: 'Costo USD',
      cell: (row) => costIn('USD', 4, toNumber(row.cost_per_unit_usdt), row.unit),
    },
    {
      ...detail,
      title: 'Costo Bs',
      // A cost of 2 USD with a purchase rate of 40 gives 80 Bs, even if the dashboard's rate is
      // now 50. With no rate at all the cost shows as 0.
      cell: (row) =>
        costIn('Bs', 2, toNumber(row.cost_per_unit_usdt) * (rateOf(row) ?? 0), row.unit),
    },
    {
      ...detail,
      title: 'Tasa usada',
      // The triangle tells a row's own purchase rate from the dashboard's, which stands without
      // one.
      cell: (row) => (
        <>
          {rateOf(row) ? formatAmount(rateOf(row)) : '-'}
          {positive(row.purchase_rate_usdt) && <span title="Tasa de su última compra"> ▲</span>}
        </>
      ),
    },
  ]
}

/**
 * No `unitOf` is passed to `stockColumns` here, so product figures stand without a unit.
 */
export const productColumns = (
  { categories, vesPerUsdt }: Dashboard,
  corrections: Corrections,
): Column<Product>[] => [
  {
    title: 'Producto',
    cell: ({ name, image_url }) => (
      <span className="flex items-center gap-2">
        {image_url && (
          <Photo sources={[mediaUrl(image_url)]} className="size-8 shrink-0 rounded-lg" />
        )}
        {name}
      </span>
    ),
  },
  {
    title: 'Categoría',
    isOffCards: true,
    cell: ({ category_id }) =>
      categories.find(({ id }) => sameId(id, category_id))?.name ?? 'Sin categoría',
  },
  ...stockColumns<Product>(corrections, (row) => row.stock),
  { ...detail, title: 'Precio USD', cell: ({ price_usdt }) => formatAmount(price_usdt) },
  {
    ...detail,
    title: 'Precio Bs',
    // Products use the dashboard's rate alone, unlike ingredients. While it is unknown, the price
    // shows as 0.
    cell: ({ price_usdt }) => formatAmount(toNumber(price_usdt) * (vesPerUsdt ?? 0)),
  },
  {
    title: 'Estado',
    isOffCards: true,
    cell: (row) =>
      row.is_available && availableStock(row) > 0 ? (
        <Badge tone="good">Disponible</Badge>
      ) : (
        <Badge tone="bad">Agotado</Badge>
      ),
  },
]
