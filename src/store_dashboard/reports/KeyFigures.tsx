/*
 * Shows the sales and the profit of a period, once as a group of key figures and once as a short
 * profit and loss statement. Two reads feed them: kpi for sales and orders, economy for costs and
 * profit. In the group each figure depends on just one of these, so if one read fails the figures
 * of the other still stand. The amounts come ready from the reads; only the margin and the sum in
 * Bs are worked out on the way to the screen.
 */
import { formatBs, formatCount, formatPercent, formatUsd } from '@/core/format'
import { statusOf } from '@/core/net/failures'
import { positive, toNumber } from '@/core/numbers'
import { salesInBs } from '@/store/money/salesInBs'
import { Card } from '@/ui/Card'
import { Figure, figureOf, FigureRows } from '@/ui/FigureCard'
import { Figures } from '@/ui/Figures'
import { partOf } from '@/ui/lists/Loaded'
import { Panel } from './Panel'
import type { Reports } from './useReports'

export function KeyFigures({
  reports,
  vesPerUsdt,
  isOfOneType,
}: {
  reports: Reports
  /**
   * The rate is handed to salesInBs as it is, null included.
   */
  vesPerUsdt: number | null
  /**
   * Brings up the note that profit, expenses and costs still cover all order types, as the sales
   * beside them then cover only one.
   */
  isOfOneType: boolean
}) {
  // An answer without totals becomes an empty object, so the figures below can read its fields
  // without a check of their own.
  const sales = partOf(reports.kpi, ({ totals }) => totals ?? {})
  const economy = partOf(reports.economy, ({ kpis }) => kpis ?? {})
  return (
    <Card role="group" aria-label="Cifras del período" className="grid gap-4">
      <FigureRows className="@lg:*:basis-1/4">
        <Figure
          label="Ventas brutas"
          {...figureOf(sales, (totals) => {
            // Null means that no sum in Bs can be given, so a text takes its place in the note.
            const inBs = salesInBs(totals, vesPerUsdt)
            return {
              value: formatUsd(totals.total_sales_usdt),
              note: inBs === null ? 'Liquidado en ventas pagadas' : formatBs(inBs),
            }
          })}
        />
        <Figure
          label="Utilidad real"
          {...figureOf(economy, ({ real_profit_usdt, total_sales_usdt }) => {
            // Without sales the margin is 0, as "sold &&" stops before a division by zero. A
            // profit of 200 on sales of 800 gives 0.25, so formatPercent expects a fraction.
            const [profit, sold] = [toNumber(real_profit_usdt), toNumber(total_sales_usdt)]
            return {
              value: formatUsd(profit),
              colour: profit < 0 ? 'text-bad' : 'text-good',
              note: `Margen real ${formatPercent(sold && profit / sold)}`,
            }
          })}
        />
        <Figure
          label="Ticket promedio"
          {...figureOf(sales, (totals) => ({
            value: formatUsd(totals.avg_ticket_usdt),
            note: `${formatCount(totals.order_count_completed)} órdenes completadas`,
          }))}
        />
        <Figure
          label="Gastos operativos"
          {...figureOf(economy, (kpis) => ({
            value: formatUsd(kpis.expenses_usdt),
            note: `${formatCount(kpis.expenses_count)} registro(s)`,
          }))}
        />
        <Figure
          label="Costo de venta"
          {...figureOf(economy, (kpis) => ({
            value: formatUsd(kpis.cogs_usdt),
            note: `Compras: ${formatUsd(kpis.purchases_total_usdt)}`,
          }))}
        />
        <Figure
          label="Efectividad operativa"
          {...figureOf(sales, (totals) => ({
            value: formatPercent(totals.completion_rate),
            note: `${formatCount(totals.order_count_cancelled)} anuladas`,
          }))}
        />
      </FigureRows>
      {isOfOneType && (
        <p className="border-t border-line pt-3 text-note text-soft">
          La utilidad, los gastos, el costo y el resultado financiero abarcan todos los tipos de
          orden.
        </p>
      )}
    </Card>
  )
}

/**
 * Puts a minus before an amount that is to be deducted. The amount must come in without a sign, or
 * the row would show two.
 */
const less = (label: string, amount: unknown) => ({ label, value: `-${formatUsd(amount)}` })

export function FinancialResult({ economy }: Pick<Reports, 'economy'>) {
  // A 403 means that the user lacks the permission, so the panel says that instead of its usual
  // message. For other errors failure stays undefined.
  const isRefused = statusOf(economy.error) === 403
  return (
    <Panel
      title="Resultado financiero"
      note="P&L simplificado del periodo activo."
      aside="USD"
      read={economy}
      failure={isRefused ? 'No tienes permiso para ver estas cifras.' : undefined}
      height="h-72"
    >
      {({ kpis: known }) => {
        // The answer may come without kpis; the rows are then built from an empty object instead
        // of failing.
        const kpis = known ?? {}
        const profit = toNumber(kpis.real_profit_usdt)
        // The sellers' commission gets a row only if there is one to deduct; the other deductions
        // are always listed.
        const toSellers = positive(kpis.seller_commission_usdt)
        return (
          <Figures
            figures={[
              { label: 'Ventas', value: formatUsd(kpis.total_sales_usdt) },
              less('COGS', kpis.cogs_usdt),
              less('Comisión plataforma', kpis.commission_usdt),
              ...(toSellers ? [less('Comisión vendedores', toSellers)] : []),
              less('Gastos operativos', kpis.expenses_usdt),
              {
                label: 'Utilidad real',
                value: (
                  <span className={profit < 0 ? 'text-bad' : 'text-good'}>{formatUsd(profit)}</span>
                ),
                isTotal: true,
              },
              { label: 'Compras / reposición', value: formatUsd(kpis.purchases_total_usdt) },
              { label: 'Cuentas por pagar', value: formatUsd(kpis.payables_outstanding_usdt) },
            ]}
          />
        )
      }}
    </Panel>
  )
}
