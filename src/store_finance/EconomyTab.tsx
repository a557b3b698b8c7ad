/*
 * Lays out a store's economy for a chosen period: totals, trend, breakdowns, products, expenses,
 * cash and exchange rates. One hook holds the choices and the reads, and the cards either get a
 * piece of it or the whole object. Picking a preset, an interval or days calls back into that
 * hook, and the new figures come down the same way. The day fields appear only for the "custom"
 * preset, and the note about days under the period only for the others.
 */
import { DayFields } from '@/core/dates/DayFields'
import { dayNote } from '@/core/dates/venezuela'
import type { DashboardTabProps } from '@/store/dashboard'
import { SelectField } from '@/ui/fields/SelectField'
import { Loaded } from '@/ui/lists/Loaded'
import { TabTitle } from '@/ui/TabTitle'
import { BelowTotals } from './economy/BelowTotals'
import { Breakdowns, Trend } from './economy/charts'
import { EconomyActions } from './economy/EconomyActions'
import { Expenses } from './economy/Expenses'
import { bcvLineOf, ECONOMY_INTERVALS, ECONOMY_PRESETS } from './economy/figures'
import { RatesCard } from './economy/RatesCard'
import { CashAndWallet, TopProducts, ValueMetrics } from './economy/smallCards'
import { Totals, TotalsLoading } from './economy/Totals'
import { useEconomy } from './economy/useEconomy'

export { readEconomy } from './economy/useEconomy'

/** A store's earnings in a period, and where they come from. */
export function EconomyTab({ dashboard }: DashboardTabProps) {
  // The only state behind this tab. The expenses and the actions receive the whole object, so they
  // work on the same period as the figures around them.
  const economy = useEconomy(dashboard.store)
  // Undefined until the summary has been read. The trend, breakdowns and cash cards are left out
  // until then, while the totals and value metrics take the query itself: the totals show a
  // skeleton, and a message if the read fails.
  const summary = economy.summary.data
  // The summary's `fx` may be null, which is turned into undefined for this call. When no line
  // comes back, the paragraph below begins directly with its fixed text.
  const bcvLine = bcvLineOf(summary?.fx ?? undefined)
  return (
    <div className="@container grid grid-cols-1 gap-4">
      <TabTitle
        title="Economía de la tienda"
        note="Ventas, compras, comisión, caja y billetera, representadas para contabilidad y administración."
      >
        <div className="grid grid-cols-2 gap-2">
          <SelectField
            isLabelHidden
            label="Período"
            hint={economy.preset !== 'custom' && dayNote()}
            options={ECONOMY_PRESETS}
            value={economy.preset}
            onChange={economy.choosePreset}
          />
          <SelectField
            isLabelHidden
            label="Intervalo"
            options={ECONOMY_INTERVALS}
            value={economy.interval}
            onChange={economy.chooseInterval}
          />
        </div>
      </TabTitle>
      {economy.preset === 'custom' && (
        <div className="@3xl:justify-self-end">
          <DayFields value={economy.range} onChange={economy.chooseDays} />
        </div>
      )}
      <div className="grid grid-cols-1 items-start gap-4 @3xl:grid-cols-[minmax(0,1fr)_18rem]">
        <div className="grid grid-cols-1 content-start gap-4">
          <Loaded
            read={economy.summary}
            failure="No se pudo cargar el resumen económico."
            skeleton={<TotalsLoading />}
          >
            {(answer) => <Totals summary={answer} />}
          </Loaded>
          <EconomyActions economy={economy} />
          {summary && <Trend summary={summary} slug={dashboard.store.slug} />}
          <p className="text-note text-faint">
            {bcvLine && <strong className="mr-2 font-semibold text-soft">{bcvLine} </strong>}
            Tiendas: contabilidad interna en USD + equivalente en VES por BCV. FIAT
            (retiros/conversiones): USD (Binance) con margen 5% a favor (compra 5% más barato, venta
            5% más caro vs Binance).
          </p>
        </div>
        <RatesCard history={economy.bcvHistory} />
      </div>
      <BelowTotals>
        <div className="grid grid-cols-1 gap-4 @3xl:grid-cols-2">
          {summary && <Breakdowns {...{ summary, dashboard }} />}
          <ValueMetrics summary={economy.summary} />
          <TopProducts products={economy.topProducts} />
        </div>
        <Expenses economy={economy} />
        {summary && <CashAndWallet summary={summary} />}
      </BelowTotals>
    </div>
  )
}
