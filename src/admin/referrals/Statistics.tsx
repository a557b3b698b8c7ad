/*
 * Lays out five tables of payouts and commissions from one statistics response. The column
 * definitions are shared constants, combined per table, so a currency or an amount looks the same
 * everywhere. Three tables cut their rows into pages in the browser, one shows all its rows, and
 * the last is paged through `list`. A missing part of the response gives a table with its `empty`
 * text.
 */
import type { ReactNode } from 'react'
import { formatCount, formatDateTime, formatDecimals } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Column } from '@/ui/lists/DataTable'
import type { AmountRow, CommissionRow, PayoutRow, ReferralStats } from '../referralRecords'
import { PagedStatsTable, StatsTable } from './StatsTable'
import type { ReferralStatsList } from './useReferralStats'

/** A user's name with the username, as names may be the same. */
const Person = ({
  name,
  username,
  id,
}: {
  name?: string | null
  username?: string | null
  id?: string | null
}) => (
  <>
    <b>{name || username || id || '-'}</b>
    {username && <span className="block text-note text-soft">@{username}</span>}
  </>
)

/**
 * Asks of the row no more than a `currency`. That lets the same column serve payouts, single
 * commissions and sums, whose row types differ; the source and bucket columns do likewise.
 */
const currency = { title: 'Moneda', cell: (row: { currency: string }): ReactNode => row.currency }
const source = { title: 'Fuente', cell: (row: { source: string }): ReactNode => row.source }
const bucket = {
  title: 'Bucket',
  cell: (row: { role_bucket: string }): ReactNode => row.role_bucket,
}
const moment = {
  title: 'Fecha',
  cell: (row: { created_at: string }): ReactNode => formatDateTime(row.created_at),
}
const amount = {
  title: 'Monto',
  isNumber: true,
  isMain: true,
  // Typed by `amount` alone, so that payout rows can use it as well as commission rows.
  cell: (row: Pick<CommissionRow, 'amount'>): ReactNode => formatDecimals(row.amount, 4),
}
/**
 * The closing columns of the three tables of sums. Each table puts its own grouping columns before
 * them, and its `keyOf` has to cover those same columns: bucket and currency together, for one, as
 * a bucket has a row per currency.
 */
const SUMS: Column<AmountRow>[] = [
  {
    title: 'Operaciones',
    isNumber: true,
    cell: ({ operations_count }) => formatCount(toNumber(operations_count)),
  },
  {
    title: 'Registros',
    isNumber: true,
    cell: ({ rows_count }) => formatCount(toNumber(rows_count)),
  },
  {
    title: 'Total',
    isNumber: true,
    isMain: true,
    cell: ({ total_amount }) => formatDecimals(total_amount, 4),
  },
]

const PAYOUT: Column<PayoutRow>[] = [
  moment,
  {
    title: 'Recipient',
    cell: (row) => (
      <Person
        name={row.recipient_display_name}
        username={row.recipient_username}
        id={row.recipient_id}
      />
    ),
  },
  bucket,
  source,
  currency,
  amount,
]

/**
 * One row per commission, with two people: the referrer and the one referred. Payout rows know
 * only a recipient, and have a bucket where these have a level.
 */
const COMMISSION: Column<CommissionRow>[] = [
  moment,
  {
    title: 'Referrer',
    cell: (row) => (
      <Person
        name={row.referrer_display_name}
        username={row.referrer_username}
        id={row.referrer_id}
      />
    ),
  },
  {
    title: 'Referido',
    cell: (row) => (
      <Person
        name={row.referred_display_name}
        username={row.referred_username}
        id={row.referred_id}
      />
    ),
  },
  source,
  { title: 'Nivel', isNumber: true, cell: ({ level }) => level },
  currency,
  amount,
]

/** Earnings and payouts: the sums, then the latest ones. */
export const StatisticsTables = ({
  of: { payouts, recent_payouts, commissions, recent_commissions },
  list,
}: {
  of: ReferralStats
  /**
   * Serves the last table only, whose rows are already a single page. The others slice by 20: 45
   * rows make 3 pages, the last with 5 rows, and an address asking for page 5 shows page 3. Each
   * keeps its page under its own `name`, which must stay unique here.
   */
  list: ReferralStatsList
}) => (
  <>
    <PagedStatsTable
      name="buckets"
      title="Payouts por bucket (role_bucket)"
      rows={payouts?.by_bucket}
      columns={[bucket, currency, ...SUMS]}
      keyOf={(row) => [row.role_bucket, row.currency].join()}
      empty="Sin payouts para estos filtros."
    />
    <PagedStatsTable
      name="payouts"
      title="Últimos payouts"
      rows={recent_payouts?.rows}
      columns={PAYOUT}
      keyOf={({ id }) => id}
      empty="Sin registros para estos filtros."
    />
    <StatsTable
      title="Comisiones (por moneda)"
      rows={commissions?.by_currency}
      columns={[currency, ...SUMS]}
      keyOf={(row) => row.currency}
      empty="Sin comisiones para estos filtros."
    />
    <PagedStatsTable
      name="sources"
      title="Comisiones (por fuente y moneda)"
      rows={commissions?.by_source}
      columns={[source, currency, ...SUMS]}
      keyOf={(row) => [row.source, row.currency].join()}
      empty="Sin comisiones para estos filtros."
    />
    <StatsTable
      title="Últimas comisiones"
      note="Filtrable por fecha/fuente/moneda."
      rows={recent_commissions?.rows}
      columns={COMMISSION}
      keyOf={({ id }) => id}
      empty="Sin registros para estos filtros."
      paging={list}
    />
  </>
)
