/*
 * Lists a store's operating expenses for the period and adds new ones. The form keeps its draft
 * under a name of its own and passes a valid entry to a checked write, which can look up the day's
 * expenses when the answer got lost. After a success the store's economy is refreshed, which
 * brings the list and the totals up to date, and the form is reset.
 */
import { daysAround, withCentury } from '@/core/dates/dayRange'
import { yearDoubt } from '@/core/dates/typedYear'
import { formatAmount, formatCount, formatDate } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { toCents, toNumber } from '@/core/numbers'
import { byNewRow } from '@/core/writes/byNewRow'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import type { NewStoreExpense, StoreExpense } from '@/store/money/reportRecords'
import { economyOf } from '@/store/orders/salesKey'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { QuietLine } from '@/ui/TitledCard'
import { notListed } from '../books/notListed'
import { EconomyCard } from './EconomyCard'
import { inDollars } from './figures'
import { economyQueries } from './queries'
import type { Economy } from './useEconomy'

const COLUMNS: Column<StoreExpense>[] = [
  {
    title: 'Fecha',
    // The dash covers a missing date, for which the formatted text is empty.
    cell: (row) => formatDate(row.expense_date) || '-',
    // Sorts by the stored date, not by the shown one, which starts with the day: as texts, 31/01
    // would come after 01/02.
    sortBy: (row) => row.expense_date,
  },
  { title: 'Categoría', cell: (row) => row.category || '-', sortBy: (row) => row.category },
  { title: 'Descripción', cell: (row) => row.description || '-' },
  {
    title: 'Monto (USD)',
    isNumber: true,
    isMain: true,
    cell: (row) => formatAmount(row.amount_usdt),
    // Sorts by number, as texts would put '100' before '20'.
    sortBy: (row) => toNumber(row.amount_usdt),
  },
]

export function Expenses({ economy }: { economy: Economy }) {
  const { expenses, summary } = economy
  const count = toNumber(summary.data?.kpis?.expenses_count)
  // Until the list is read, the summary's count stands in for its length, so no line about missing
  // rows appears too early. Once 200 rows are read of a count of 240, `listed < count` holds and
  // the line explains the gap between table and totals.
  const listed = expenses.data?.length ?? count
  return (
    <EconomyCard title="Gastos operativos" tag="registro">
      <ExpenseForm economy={economy} />
      <DataTable
        isShort={listed > 12}
        label="Gastos operativos"
        read={expenses}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        failure="No se pudieron cargar los gastos."
        skeleton={<QuietLine>Cargando gastos...</QuietLine>}
        empty={<QuietLine>Aún no hay gastos en este rango.</QuietLine>}
      />
      {listed < count && (
        <p className="text-note text-faint">
          Se muestran {listed} de {formatCount(count)} gastos; los totales los incluyen todos.
        </p>
      )}
    </EconomyCard>
  )
}

/** Adds an expense. It has no id of its own, so after a lost answer the list of that day is checked. */
function useAddStoreExpense({ store: { id: storeId }, range }: Economy, onSuccess: () => void) {
  // The name holds the store's id, so that an open outcome of one store isn't taken for another's.
  return useCheckedWrite({
    name: `store-expense:${storeId}`,
    send: (expense: NewStoreExpense) =>
      http.post<StoreExpense>(apiPath`/api/store/${storeId}/economy/expenses`, expense),
    ...byNewRow({
      // Reads the days around the expense's date rather than the shown period, because a new
      // expense may lie outside the range on screen.
      read: ({ expense_date }: NewStoreExpense) =>
        readNow(economyQueries.expenses(storeId, daysAround(expense_date))),
      // Compares whole cents, so that '12.50' from the server and 12.5 from the form both count as
      // 1250.
      fits: ({ amount_usdt }, expense) => toCents(amount_usdt) === toCents(expense.amount_usdt),
    }),
    refreshes: [economyOf(storeId)],
    // The entry may be dated outside the period on screen. `notListed` gets both the date and the
    // range, to complete the message for that case.
    success: (_, { expense_date }) => `Gasto registrado${notListed(expense_date, range)}`,
    failure: 'No se pudo registrar el gasto',
    onSuccess,
  })
}

function ExpenseForm({ economy }: { economy: Economy }) {
  // Kept per store and for an hour, so a draft typed for one store doesn't show up in another.
  const form = useKeptForm({
    keptAs: `expense:${economy.store.id}`,
    lastsMs: AN_HOUR_MS,
    initial: { date: '', category: '', description: '', amount: '' },
    // Text that can't be read as a number becomes -1 and so fails together with real negatives:
    // 'abc' and '-5' both give the message. An empty amount counts as 0 and passes this check.
    check: ({ amount }) => ({ amount: toNumber(amount || 0, -1) < 0 && 'Monto inválido' }),
    // `add` is declared below because it needs `form.reset`. Using it here works since `send` runs
    // on submit, when both hooks have returned; calling it during the render would throw. Texts
    // left empty are sent as null.
    send: ({ date, category, description, amount }): Promise<boolean> =>
      add.run({
        expense_date: withCentury(date) || null,
        category: category || null,
        description: description || null,
        amount_usdt: toNumber(amount),
      }),
  })
  // Passing `form.reset` as the success handler means the typed values are cleared once the
  // expense is known to be stored, not when it is sent.
  const add = useAddStoreExpense(economy, form.reset)
  return (
    <>
      <OpenOutcome of={add}>
        {({ amount_usdt }) => `Estamos comprobando el gasto de ${inDollars(amount_usdt)}.`}
      </OpenOutcome>
      <Form
        form={form}
        label="Nuevo gasto"
        isClosed={add.isClosed}
        className="grid grid-cols-2 gap-3 @3xl:grid-cols-[10rem_1fr_1.5fr_8rem_auto]"
      >
        <TextField
          label="Fecha"
          type="date"
          max="9999-12-31"
          doubt={yearDoubt(form.values.date)}
          {...form.field('date')}
        />
        <TextField label="Categoría" {...form.field('category')} />
        <TextField
          label="Descripción"
          className="col-span-2 @3xl:col-span-1"
          {...form.field('description')}
        />
        <MoneyField
          isCompact
          label="Monto USD"
          className="[&_input]:min-h-12"
          {...form.field('amount')}
        />
        <Button {...form.submitButton} className="mt-6 self-start">
          {form.isSending ? 'Guardando…' : 'Agregar'}
        </Button>
        <p className="col-span-full text-note text-faint">
          Las comisiones del personal, las nóminas cerradas y la suscripción se suman solas: no las
          anotes aquí. Revisa el monto, que va en dólares: después no se puede cambiar.
        </p>
      </Form>
    </>
  )
}
