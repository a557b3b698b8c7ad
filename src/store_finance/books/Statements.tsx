/*
 * Shows the balance sheet and the income statement, each from a query of its own. Both views hand
 * their sections to a thin card, which picks the amounts that its statement uses and brings them
 * into the common row shape of `AccountsCard`. That card draws the table for both, so a change
 * there affects the two statements alike.
 */
import { useQuery } from '@tanstack/react-query'
import { toNumber } from '@/core/numbers'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Loaded } from '@/ui/lists/Loaded'
import type { Amount, BalanceSheetSection, IncomeStatementSection } from '../bookRecords'
import { Loading } from './pieces'
import { bookQueries } from './queries'
import type { SectionProps } from './section'
import { accountLabel, bs, usd } from './texts'

export function BalanceSheetView({ storeId, period }: SectionProps) {
  // A balance sheet describes a single day, so only the end of the period is used; moving its
  // start asks for nothing new.
  const sheet = useQuery(bookQueries.balance(storeId, period.to))
  // `balanced` is optional, and a missing value shows "Desbalanceado" just as `false` does. A
  // missing or empty date leaves a dash.
  return (
    <Loaded
      read={sheet}
      failure="No pudimos cargar el Balance General"
      skeleton={<Loading>Cargando Balance General...</Loading>}
    >
      {({ as_of, balanced, assets, liabilities, equity }) => (
        <>
          <div className="flex items-center gap-3">
            <p className="text-section">Al {as_of || '-'}</p>
            <Badge tone={balanced ? 'good' : 'bad'}>
              {balanced ? 'Balanceado' : 'Desbalanceado'}
            </Badge>
          </div>
          <BalanceCard title="Activos" section={assets} />
          <BalanceCard title="Pasivos" section={liabilities} />
          <BalanceCard title="Patrimonio" section={equity} />
        </>
      )}
    </Loaded>
  )
}

export function IncomeStatementView({ storeId, period }: SectionProps) {
  // Income and expenses build up over time, so the whole period goes into the query, unlike the
  // balance sheet's single day.
  const statement = useQuery(bookQueries.income(storeId, period))
  // Only a profit below zero is coloured as bad, so exactly 0 counts as good. For the text a
  // missing profit is replaced by 0 before formatting; the colour relies on `toNumber` instead.
  return (
    <Loaded
      read={statement}
      failure="No pudimos cargar el Estado de Resultados"
      skeleton={<Loading>Cargando Estado de Resultados...</Loading>}
    >
      {({ income, expenses, net_profit_usdt }) => (
        <>
          <IncomeCard title="Ingresos" section={income} />
          <IncomeCard title="Gastos" section={expenses} />
          <Card className="flex items-center justify-between gap-3">
            <h3 className="text-section">Utilidad Neta</h3>
            <p
              className={cx('text-title', toNumber(net_profit_usdt) < 0 ? 'text-bad' : 'text-good')}
            >
              {usd(net_profit_usdt ?? 0)}
            </p>
          </Card>
        </>
      )}
    </Loaded>
  )
}

/**
 * The bolívar balance becomes `aside`, which is what gives this statement its third column. A
 * missing section leaves `rows` undefined, so the card falls back to an empty list and still shows
 * its title and total line.
 */
const BalanceCard = ({ title, section }: { title: string; section?: BalanceSheetSection }) => (
  <AccountsCard
    title={title}
    rows={section?.items?.map((item) => ({
      ...item,
      amount: item.balance_usdt,
      aside: bs(item.balance_bs),
    }))}
    total={section?.total_usdt}
  />
)

/**
 * No `aside` is set, as the items of this statement have dollar amounts only, so the card keeps to
 * two columns. A missing total is passed on as 0.
 */
const IncomeCard = ({ title, section }: { title: string; section?: IncomeStatementSection }) => (
  <AccountsCard
    title={title}
    rows={section?.items?.map((item) => ({ ...item, amount: item.amount_usdt }))}
    total={section?.total_usdt ?? 0}
  />
)

/** Accounts with their amounts; the last line is their total. */
function AccountsCard({
  title,
  rows = [],
  total,
}: {
  title: string
  /**
   * `code` is the key of the row, so it has to be unique within a section. `aside` is text that is
   * already formatted, while `amount` is formatted by the card.
   */
  rows?: { code: string; name: string; amount: Amount; aside?: string }[]
  total: Amount
}) {
  // On a phone the bolívares stand below the dollars, otherwise in a column of their own.
  const line = cx(
    'grid grid-cols-[1fr_auto] items-baseline gap-x-3 border-t border-line px-4 py-2.5',
    rows.some(({ aside }) => aside) && '@xl:grid-cols-[1fr_auto_9rem]',
  )
  // The table, its body and its foot are set to `block` so that each row can be a grid. Rows and
  // total share the `line` classes, which keeps the total in the column of the amounts: one row
  // with an `aside` is enough to give them all the third column, where the total has no cell.
  return (
    <Card className="overflow-hidden p-0!">
      <h3 className="px-4 py-3 text-section">{title}</h3>
      <table aria-label={title} className="block">
        <tbody className="block">
          {rows.map((row) => (
            <tr key={row.code} className={line}>
              <th scope="row" className="text-left font-normal @max-xl:row-span-2">
                {accountLabel(row)}
              </th>
              <td className="text-right font-semibold">{usd(row.amount)}</td>
              {row.aside && <td className="text-right text-note text-faint">{row.aside}</td>}
            </tr>
          ))}
        </tbody>
        <tfoot className="block bg-raised">
          <tr className={line}>
            <th scope="row" className="text-left font-bold">
              Total {title}
            </th>
            <td className="text-right text-section">{usd(total)}</td>
          </tr>
        </tfoot>
      </table>
    </Card>
  )
}
