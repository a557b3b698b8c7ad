/*
 * Draws the main amounts of a period from the server's summary. Dollar amounts lead, with
 * bolívares, counts and commissions as smaller lines below them. Nothing is added up here: the
 * amounts arrive ready in `kpis`, and this code decides which lines to show and in which colour.
 */
import { formatAmount, formatBs, formatCount } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import type { EconomySummary } from '@/store/money/reportRecords'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Figure, FigureRows } from '@/ui/FigureCard'
import { NoRows } from '@/ui/lists/Loaded'
import { inDollars } from './figures'

/**
 * Zero isn't a loss, so it gets the good colour; -0.01 gets the bad one.
 */
const colourOf = (profit: unknown) => (toNumber(profit) < 0 ? 'text-bad' : 'text-good')

/**
 * Builds one figure. A null line is left out, which lets callers write optional lines in place.
 * The line's text is its React key, so the lines of one figure must differ.
 */
const total = (label: string, amount: unknown, lines: (string | null)[], colour?: string) => (
  <Figure
    {...{ label, colour }}
    value={formatAmount(amount)}
    note={lines.map(
      (line) =>
        line && (
          <span key={line} className="block">
            {line}
          </span>
        ),
    )}
  />
)

/** The period's six totals, and as the last line what remains of them. */
export function Totals({ summary: { kpis, fx } }: { summary: EconomySummary }) {
  // A summary can arrive without `kpis`. The message then stands in for a panel full of zeros,
  // which would look like real results.
  if (!kpis) return <NoRows>No hay datos económicos disponibles.</NoRows>
  // The rate only decides whether bolívares are shown; the amount passed in is already in
  // bolívares and isn't converted. Without a positive rate the line is null and disappears.
  const inBs = (amount: unknown) => (positive(fx?.ves_per_usd) ? formatBs(amount) : null)
  // Null unless something is owed to sellers, so a store without seller commissions sees no
  // 'Vendedores' line: 0 hides it, 12.5 shows it.
  const toSellers = positive(kpis.seller_commission_usdt)
  return (
    <div
      role="group"
      aria-label="Totales del período"
      className="@container overflow-hidden rounded-card border border-line bg-panel"
    >
      <FigureRows className="p-4 @lg:*:basis-1/4">
        {total('Ventas (USD)', kpis.total_sales_usdt, [inBs(kpis.total_sales_ves)], 'text-good')}
        {total('Compras (USD)', kpis.purchases_total_usdt, [
          inBs(kpis.purchases_total_ves),
          `${formatCount(kpis.purchase_invoices_count)} factura(s)`,
        ])}
        {total('Costo vendido (COGS)', kpis.cogs_usdt, [inBs(kpis.cogs_ves)])}
        {total(
          'Utilidad neta (USD)',
          kpis.net_profit_usdt,
          [
            inBs(kpis.net_profit_ves),
            `Comisión: ${inDollars(kpis.commission_usdt)}`,
            toSellers === null ? null : `Vendedores: ${inDollars(toSellers)}`,
          ],
          colourOf(kpis.net_profit_usdt),
        )}
        {total('Saldo pendiente (USD)', kpis.payables_outstanding_usdt, [
          `Abonado: ${inDollars(kpis.payables_paid_usdt)}`,
        ])}
        {total('Gastos (USD)', kpis.expenses_usdt, [
          `${formatCount(kpis.expenses_count)} gasto(s)`,
        ])}
      </FigureRows>
      <div className="grid grid-cols-[1fr_auto] items-center gap-x-4 border-t border-line bg-raised px-4 py-2.5 @lg:flex">
        <span className="flex-1 font-semibold">Utilidad real (USD)</span>
        <span className="row-start-2 text-note text-faint">{inBs(kpis.real_profit_ves)}</span>
        <span className={cx('row-span-2 text-title', colourOf(kpis.real_profit_usdt))}>
          {formatAmount(kpis.real_profit_usdt)}
        </span>
      </div>
    </div>
  )
}

/**
 * The fixed height holds the place of the totals while they load, so that what follows moves less
 * when they arrive.
 */
export const TotalsLoading = () => (
  <Card role="status" className="grid h-136 place-items-center text-soft">
    Cargando resumen económico...
  </Card>
)
