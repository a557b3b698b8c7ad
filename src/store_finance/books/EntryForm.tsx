/*
 * Draws the form for a new journal entry: a date, a description and one or more rows, each with an
 * account and an amount. `toEntryRequest` converts the typed values for the check, for the totals
 * and for the write, so what is judged, shown and sent is derived in one way. A row holds no state
 * of its own: it reports its changes, and the form puts a changed copy of the row into a new
 * array.
 */
import { X } from 'lucide-react'
import type { WireId } from '@/core/wire'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { AccountChoice } from './AccountChoice'
import {
  EMPTY_ROW,
  type EntryRow,
  type JournalEntryForm,
  objectionTo,
  sidesOf,
  toEntryRequest,
} from './entry'
import { useCreateEntry } from './journalWrites'
import { FormCard, SaveRow } from './pieces'
import type { SectionProps } from './section'
import { usd } from './texts'

/** The name under which a new entry's fields are kept. */
export const newEntryOf = (storeId: WireId) => `entry:${storeId}`

/**
 * The first row and each added one are the same `EMPTY_ROW` object, so a row must be copied to
 * change it; altering it in place would change the others too.
 */
const EMPTY_ENTRY: JournalEntryForm = { entry_date: '', description: '', lines: [EMPTY_ROW] }

export function EntryForm({
  accounts,
  onSaved,
  ...journal
}: Pick<SectionProps, 'storeId' | 'period' | 'accounts'> & { onSaved: () => void }) {
  // `journal` is what remains of the props, the store and the period, which the write needs
  // besides the callback.
  const creation = useCreateEntry(journal, onSaved)
  const form = useKeptForm({
    keptAs: newEntryOf(journal.storeId),
    initial: EMPTY_ENTRY,
    // The objection concerns the entry as a whole, so it is filed under `lines`. It comes back as
    // that field's error and is shown below the totals, not beside a single row.
    check: (values) => ({ lines: objectionTo(toEntryRequest(values)) }),
    send: (values) => creation.run(toEntryRequest(values)),
    isReady: creation.open === undefined,
  })
  const { value: rows, onChange: setRows, error: objection } = form.field('lines')
  // Worked out anew on each render, so the totals follow the typing without being stored.
  const { debit, credit } = sidesOf(toEntryRequest(form.values))

  // Rows have no id, so their place serves as key and as address. `with` and `toSpliced` both
  // return a copy: removing place 1 from A, B, C leaves A, C, with C now at place 1. Removing the
  // only row puts an empty one in its stead, so the list never runs out of rows to type in.
  return (
    <FormCard
      title="Nuevo Asiento Contable"
      {...{ form, creation }}
      says={(entry) => `Estamos buscando en el diario el asiento de ${usd(sidesOf(entry).debit)}.`}
    >
      <div className="col-span-full grid gap-4 @lg:grid-cols-[12rem_1fr]">
        <TextField label="Fecha" type="date" max="9999-12-31" {...form.field('entry_date')} />
        <TextField label="Descripción" placeholder="Descripción" {...form.field('description')} />
      </div>
      {rows.map((row, place) => (
        <Row
          key={place}
          {...{ row, place, accounts }}
          rowCount={rows.length}
          onChange={(changes) => setRows(rows.with(place, { ...row, ...changes }))}
          onRemove={() => setRows(rows.length > 1 ? rows.toSpliced(place, 1) : [EMPTY_ROW])}
        />
      ))}
      <div className="col-span-full grid gap-2 border-t border-line pt-3">
        <p className="flex flex-wrap justify-end gap-x-5 text-soft">
          <span>
            Débitos <b className="text-ink">{usd(debit)}</b>
          </span>
          <span>
            Créditos <b className="text-ink">{usd(credit)}</b>
          </span>
        </p>
        {objection && (
          <p role="alert" className="text-right font-semibold text-bad">
            {objection}
          </p>
        )}
      </div>
      <SaveRow {...form.submitButton}>
        <Button look="quiet" className="mr-auto" onClick={() => setRows([...rows, EMPTY_ROW])}>
          + Línea
        </Button>
      </SaveRow>
    </FormCard>
  )
}

function Row({
  row,
  place,
  rowCount,
  accounts,
  onChange,
  onRemove,
}: Pick<SectionProps, 'accounts'> & {
  row: EntryRow
  /**
   * Counts from 0; the group's label adds 1, so place 0 is announced as "Línea 1".
   */
  place: number
  rowCount: number
  /**
   * Takes only the fields that change; the form merges them over the row, so those left out keep
   * their value.
   */
  onChange: (changes: Partial<EntryRow>) => void
  onRemove: () => void
}) {
  // Both sides are emptied first and the computed key comes last, so it overrides one of the two
  // blanks. If the debit holds "50" and "20" is typed as credit, the row gets debit "" and credit
  // "20".
  const amount = (label: string, name: 'debit_usdt' | 'credit_usdt') => (
    <MoneyField
      isCompact
      isLabelHidden
      label={label}
      placeholder={label}
      value={row[name]}
      // A row is either a debit or a credit.
      onChange={(typed) => onChange({ debit_usdt: '', credit_usdt: '', [name]: typed })}
    />
  )
  return (
    <div
      role="group"
      aria-label={`Línea ${place + 1}`}
      className="col-span-full grid grid-cols-[1fr_1fr_auto] items-center gap-2 @2xl:grid-cols-[1fr_10rem_10rem_auto]"
    >
      <AccountChoice
        accounts={accounts}
        placeholder="Cuenta..."
        className="@max-2xl:col-span-full"
        value={row.account_id}
        onChange={(account_id) => onChange({ account_id })}
      />
      {amount('Débito USD', 'debit_usdt')}
      {amount('Crédito USD', 'credit_usdt')}
      <IconButton
        isPlain
        data-weighty
        value={rowCount}
        label="Quitar línea"
        icon={<X />}
        onClick={onRemove}
      />
    </div>
  )
}
