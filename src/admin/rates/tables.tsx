/*
 * Draws the three tables of the page: the daily BCV history, the captured rates and the recent
 * operations. Each component reads its own query and hands the whole result to DataTable, together
 * with the texts for loading, failure and an empty list. The columns are constants outside the
 * components, so they stay the same objects between renders, and their cells decide how a missing
 * value looks.
 */
import { useQuery } from '@tanstack/react-query'
import {
  capitalized,
  formatAmount,
  formatDate,
  formatDateTime,
  formatDecimals,
} from '@/core/format'
import type { BcvDailyRate } from '@/core/money/fiat'
import { positive, toNumber } from '@/core/numbers'
import { Badge, type Tone } from '@/ui/Badge'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import type { FiatOperation, FiatRate } from '../rateRecords'
import { fiatOperationsQuery, fiatRatesQuery, polledBcvHistoryQuery } from './queries'

/**
 * Tells a missing value from a zero: 0 is written as a number, while null or undefined gives a
 * dash. The writer gets the value as it came, not the converted number.
 */
const orDash = (value: unknown, write: (value: unknown) => string) =>
  toNumber(value, null) === null ? '—' : write(value)
/**
 * Rates need more digits than amounts: 36.5012 and 36.5049 would look the same with two decimals.
 */
const exact = (value: unknown) => formatDecimals(value, 4)

/**
 * The fields of a day may be missing, so each cell has a dash to fall back on.
 */
const DAYS: Column<BcvDailyRate>[] = [
  { title: 'Fecha', cell: ({ rate_date }) => formatDate(rate_date) || '—' },
  {
    title: 'BCV (Bs por 1 USD)',
    isNumber: true,
    isMain: true,
    // Stricter than orDash: a rate of 0 is no rate, so it gets a dash as well.
    cell: ({ rate }) => (positive(rate) ? exact(rate) : '—'),
  },
  {
    title: 'Capturada',
    isNumber: true,
    // The fallback uses || because an unreadable date is expected as empty text, which ?? would
    // let through.
    cell: ({ captured_at }) => formatDateTime(captured_at) || '—',
  },
]

/**
 * The six days in the title are fixed text; the query decides how many rows come. Rows are told
 * apart by their date, so there must be one per day.
 */
export function BcvHistory() {
  const days = useQuery(polledBcvHistoryQuery)
  return (
    <TitledCard title="Histórico BCV diario (últimos 6 días)">
      <DataTable
        label="Histórico BCV"
        read={days}
        failure="Error cargando histórico BCV."
        skeleton={<QuietLine>Cargando histórico BCV...</QuietLine>}
        empty="Aún no hay filas en el histórico BCV."
        keyOf={({ rate_date }) => rate_date ?? ''}
        columns={DAYS}
      />
    </TitledCard>
  )
}

/**
 * Shared with the operations table, as is the failure text below.
 */
const LOADING = <QuietLine>Cargando datos FIAT...</QuietLine>
const FAILURE = 'Error cargando datos FIAT. Revisa logs y conectividad a BCV/Binance.'

const RATES: Column<FiatRate>[] = [
  { title: 'Fuente', cell: ({ source }) => capitalized(source) },
  { title: 'Par', cell: ({ pair }) => pair },
  { title: 'Tasa', isNumber: true, isMain: true, cell: ({ rate }) => exact(rate) },
  {
    title: 'Spread vs BCV',
    isNumber: true,
    // A spread of 0 is a real result and is written out; only a missing one becomes a dash.
    cell: ({ spread_vs_bcv }) => orDash(spread_vs_bcv, exact),
  },
  { title: 'Degradada', cell: ({ is_degraded }) => (is_degraded ? 'Sí' : 'No') },
  { title: 'Capturada', isNumber: true, cell: ({ captured_at }) => formatDateTime(captured_at) },
]

/**
 * Reads the same query as the market cards, so a capture made there also brings its new row here.
 */
export function CapturedRates() {
  const rates = useQuery(fiatRatesQuery)
  return (
    <TitledCard title="Últimas tasas capturadas">
      <DataTable
        label="Últimas tasas capturadas"
        read={rates}
        failure={FAILURE}
        skeleton={LOADING}
        empty="No hay tasas registradas aún."
        keyOf={({ id }) => id}
        columns={RATES}
      />
    </TitledCard>
  )
}

/**
 * The keys are in lower case and must match the status exactly. A state that isn't listed, such as
 * "rejected", gets the bad tone.
 */
const TONES: Record<string, Tone> = { approved: 'good', pending: 'warning' }

const OPERATIONS: Column<FiatOperation>[] = [
  { title: 'Usuario', cell: ({ username }) => username || '—' },
  { title: 'Dirección', cell: ({ direction }) => capitalized(direction) },
  {
    title: 'Estado',
    isMain: true,
    // The tone is looked up with the status as it came; capitals are only for show.
    cell: ({ status }) => <Badge tone={TONES[status] ?? 'bad'}>{status?.toUpperCase()}</Badge>,
  },
  {
    title: 'Tokens',
    isNumber: true,
    cell: ({ tokens_amount }) => orDash(tokens_amount, formatAmount),
  },
  { title: 'USD', isNumber: true, cell: ({ usdt_equivalent }) => orDash(usdt_equivalent, exact) },
  {
    title: 'Bs',
    isNumber: true,
    // The amount in Bs may be null as well as absent; both give a dash.
    cell: ({ fiat_amount_ves }) => orDash(fiat_amount_ves, formatAmount),
  },
  { title: 'Fecha', isNumber: true, cell: ({ created_at }) => formatDateTime(created_at) },
]

/**
 * Polled like the captured rates, so a pending operation changes its badge without a reload.
 */
export function FiatOperations() {
  const operations = useQuery(fiatOperationsQuery)
  return (
    <TitledCard title="Operaciones FIAT recientes">
      <DataTable
        isShort
        label="Operaciones FIAT recientes"
        read={operations}
        failure={FAILURE}
        skeleton={LOADING}
        empty="No hay operaciones FIAT registradas."
        keyOf={({ id }) => id}
        columns={OPERATIONS}
      />
    </TitledCard>
  )
}
