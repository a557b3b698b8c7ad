/*
 * Draws the small cards of the economy page from data that its caller has read. The value metrics
 * and the top products receive a whole read, so they can also show its loading and failure, while
 * the cash and wallet card needs a summary that is already there. Missing parts of the records
 * become dashes, zeros or a quiet line, so an incomplete answer still draws.
 */
import { formatDateTime, formatFires } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { EconomySummary, SalesByProductRow } from '@/store/money/reportRecords'
import { Badge } from '@/ui/Badge'
import { Figure, figureOf, FigureRows } from '@/ui/FigureCard'
import { Loaded, type Read } from '@/ui/lists/Loaded'
import { QuietLine } from '@/ui/TitledCard'
import { EconomyCard } from './EconomyCard'
import { inDollars, valueMetricsOf } from './figures'

/**
 * A null `kpis` is turned into undefined because the default `{}` of `valueMetricsOf` stands in
 * for undefined alone; null would break it at the first field. The labels serve as keys, so they
 * must stay different from one another.
 */
export const ValueMetrics = ({ summary }: { summary: Read<EconomySummary> }) => (
  <EconomyCard title="Métricas de Valor" tag="KPI Pro">
    <FigureRows className="flex-1 gap-2!">
      {valueMetricsOf(summary.data?.kpis ?? undefined).map(({ label, value }) => (
        <Figure
          key={label}
          label={label}
          {...figureOf(summary, () => ({ value }))}
          className="content-center! rounded-field bg-raised p-3"
        />
      ))}
    </FigureRows>
  </EconomyCard>
)

/**
 * The rows arrive ranked and cut to ten by the query, so the first five are the best sold and no
 * sorting is needed here. A row's place is its key, which suits plain text rows without state of
 * their own. An empty list is a successful read and has its own line, apart from the failure text.
 */
export const TopProducts = ({ products }: { products: Read<SalesByProductRow[]> }) => (
  <EconomyCard title="Artículos de mayor rotación" tag="top 5">
    <Loaded
      read={products}
      failure="No se pudo cargar la rotación."
      skeleton={<QuietLine>Cargando rotación...</QuietLine>}
    >
      {(rows) =>
        rows.length === 0 ? (
          <QuietLine>Sin datos de rotación.</QuietLine>
        ) : (
          <ol className="divide-y divide-line">
            {rows.slice(0, 5).map(({ product_name, units_sold, gross_usdt }, at) => (
              <li key={at} className="flex flex-wrap items-baseline gap-x-3 py-2">
                <span className="min-w-[9ch] flex-1 wrap-anywhere">{product_name || '-'}</span>
                <span className="text-note text-faint">
                  {toNumber(units_sold).toLocaleString('es-VE')} unidades
                </span>
                <span className="ml-auto min-w-22 text-right font-semibold">
                  {inDollars(gross_usdt)}
                </span>
              </li>
            ))}
          </ol>
        )
      }
    </Loaded>
  </EconomyCard>
)

/**
 * The presence of a session is what counts as an open till; its fields are not checked for a
 * state. Without a list of transactions the count reads 0.
 */
export const CashAndWallet = ({ summary: { cash, wallet } }: { summary: EconomySummary }) => (
  <div className="grid grid-cols-1 gap-4 @xl:grid-cols-2">
    <EconomyCard title="Caja">
      {cash?.session ? (
        <>
          <p>
            Estado: <Badge tone="good">abierta</Badge>
          </p>
          <p className="text-note text-soft">
            Apertura: {formatDateTime(cash.session.opened_at) || '-'}
          </p>
        </>
      ) : (
        <QuietLine>No hay una sesión de caja abierta.</QuietLine>
      )}
    </EconomyCard>
    <EconomyCard title="Billetera de tienda (Fuegos)">
      <p className="text-title text-fire">{formatFires(wallet?.store?.fires_wallet_balance)}</p>
      <p className="text-note text-soft">
        Últimos movimientos: {wallet?.transactions?.length ?? 0}
      </p>
    </EconomyCard>
  </div>
)
