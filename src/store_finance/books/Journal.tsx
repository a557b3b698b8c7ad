/*
 * Shows the journal entries of a period as cards that unfold to their lines, with a form for new
 * entries above them and a confirmation before a reversal. `Journal` holds what the cards share:
 * the ids that are open, the pile of dialogs and the reversal. A card's button only opens the
 * dialog with its entry; confirming there runs the reversal by the entry's id. The accounts come
 * in as a read of their own, so entries can be shown before the account names have arrived.
 */
import { useQuery } from '@tanstack/react-query'
import { ChevronRight } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { countOf, formatCount, formatDate } from '@/core/format'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateConfirmDialog } from '@/core/screens/lateDialogs'
import { sameId } from '@/core/wire'
import { Badge, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { atHand, Loaded, NoRows } from '@/ui/lists/Loaded'
import type { JournalEntry, JournalEntryLine } from '../bookRecords'
import { EntryForm, newEntryOf } from './EntryForm'
import { useReverseEntry } from './journalWrites'
import { AccountsFailure, FoldedForm, Loading } from './pieces'
import { bookQueries } from './queries'
import type { SectionProps } from './section'
import { accountLabel, bs, side, usd } from './texts'

/**
 * A status that is not listed gets the tone "warning" where this is looked up, so an unknown word
 * still has a badge.
 */
const TONES: Record<string, Tone> = { posted: 'good', reversed: 'bad' }

export function Journal({ storeId, period, accounts, canManageAccounting }: SectionProps) {
  const journal = useQuery(bookQueries.journal(storeId, period))
  // Both the card's button and the dialog ask `isRunningFor` with the entry's id, so a running
  // reversal is looked up per entry and not for the journal as a whole.
  const reversal = useReverseEntry(storeId, period)
  // The dialog is given the entry itself, so it has the description and the total at hand without
  // searching the list.
  const dialogs = useDialogPile<{ reverse: JournalEntry }>()
  // Several cards can be open at once. Ids are kept and not entries, so a card stays open when a
  // new read replaces the entry objects.
  const [openIds, setOpenIds] = useState<string[]>([])
  // Works from the latest ids through the updater, so quick presses don't undo one another. With
  // `['a', 'b']`, toggling "a" gives `['b']`, and toggling it again gives `['b', 'a']`; the order
  // has no effect on the list.
  const toggle = (id: string) =>
    setOpenIds((ids) => (ids.includes(id) ? ids.filter((one) => one !== id) : [...ids, id]))

  // Reversal is offered only to those who manage the accounting, and only while the status is
  // exactly "posted", so a reversed entry has no button. Absent lines become an empty list, which
  // the table answers with its own sentence.
  const entryCard = (entry: JournalEntry) => (
    <EntryCard
      key={entry.id}
      entry={entry}
      isOpen={openIds.includes(entry.id)}
      onToggle={() => toggle(entry.id)}
    >
      <EntryLines lines={entry.lines ?? []} accounts={accounts} />
      {canManageAccounting && entry.status === 'posted' && (
        <Button
          look="danger"
          size="small"
          className="justify-self-end"
          isBusy={reversal.isRunningFor(entry.id)}
          onClick={() => dialogs.open('reverse', entry)}
        >
          Reversar
        </Button>
      )}
    </EntryCard>
  )

  // `count` covers the whole period, so it can exceed what was read: with 120 counted and 50 read,
  // the note says that 50 are shown; with 50 of 50 there is no note. In the dialog, `onClose` is
  // chained to the promise of `run`, so the dialog stays up until that fulfils.
  return (
    <>
      <FoldedForm
        opener="Nuevo Asiento"
        isAllowed={canManageAccounting}
        keptAs={newEntryOf(storeId)}
        note={journal.data && <p className="text-soft">{countOf(journal.data.count, 'asiento')}</p>}
      >
        {(onSaved) => <EntryForm {...{ storeId, period, accounts, onSaved }} />}
      </FoldedForm>
      <AccountsFailure accounts={accounts} />
      <Loaded
        read={journal}
        failure="No pudimos cargar el Libro Diario"
        skeleton={<Loading>Cargando Libro Diario...</Loading>}
      >
        {({ entries, count }) =>
          entries.length === 0 ? (
            <NoRows>No hay asientos en este rango.</NoRows>
          ) : (
            <>
              <ul aria-label="Asientos" className="grid grid-cols-1 gap-2">
                {entries.map(entryCard)}
              </ul>
              {count > entries.length && (
                <p className="text-note text-soft">
                  Se muestran {formatCount(entries.length)}. Acorta el rango para ver los demás.
                </p>
              )}
            </>
          )
        }
      </Loaded>
      <PiledDialog of={dialogs} name="reverse">
        {(control, entry) => (
          <LateConfirmDialog
            {...control}
            isDangerous
            title="¿Reversar este asiento?"
            confirmLabel="Reversar"
            isBusy={reversal.isRunningFor(entry.id)}
            onConfirm={() => void reversal.run(entry.id).then(control.onClose)}
          >
            <p>{entry.description}</p>
            <p>{dateAndTotal(entry)}</p>
          </LateConfirmDialog>
        )}
      </PiledDialog>
    </>
  )
}

/**
 * Shared by the card and the dialog, so the user recognises in the question the entry that was
 * pressed. The debit total stands for the entry's amount.
 */
const dateAndTotal = (entry: JournalEntry) =>
  `${formatDate(entry.entry_date)} | ${usd(entry.total_debit_usdt)}`

/**
 * The children are placed only while the card is open, so the line tables of closed cards are not
 * rendered. The open state belongs to the parent; the button merely reports the press.
 */
function EntryCard({
  entry,
  isOpen,
  onToggle,
  children,
}: {
  entry: JournalEntry
  isOpen: boolean
  onToggle: () => void
  children: ReactNode
}) {
  return (
    <li className="rounded-card border border-line bg-panel">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={onToggle}
        className="flex w-full items-center gap-2 rounded-card p-3 pr-4 text-left"
      >
        <ChevronRight
          className={cx('size-5 shrink-0 text-faint transition-transform', isOpen && 'rotate-90')}
        />
        <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-1">
          <span className="min-w-0 font-semibold wrap-anywhere empty:hidden @max-xl:w-full">
            {entry.description}
          </span>
          <Badge tone={TONES[entry.status] ?? 'warning'}>{entry.status}</Badge>
          <span className="ml-auto whitespace-nowrap text-soft">{dateAndTotal(entry)}</span>
        </span>
      </button>
      {isOpen && <div className="grid gap-3 px-3 pb-3">{children}</div>}
    </li>
  )
}

/**
 * These columns need nothing from the props, so they are built once; the account column depends on
 * the accounts and is put before them in `EntryLines`. The bolívar columns pass `bs` to `side`,
 * the dollar ones leave its default.
 */
const AMOUNT_COLUMNS: Column<JournalEntryLine>[] = [
  { title: 'Débito USD', isNumber: true, cell: (line) => side(line.debit_usdt) },
  { title: 'Crédito USD', isNumber: true, cell: (line) => side(line.credit_usdt) },
  { title: 'Débito Bs', isNumber: true, cell: (line) => side(line.debit_bs, bs) },
  { title: 'Crédito Bs', isNumber: true, cell: (line) => side(line.credit_bs, bs) },
]

function EntryLines({
  lines,
  accounts,
}: Pick<SectionProps, 'accounts'> & { lines: JournalEntryLine[] }) {
  // Falls back to the bare account id while the accounts are loading, after they failed to load,
  // or when the account is not among them, so a line can always be told from the others by
  // something.
  const accountOf = ({ account_id }: JournalEntryLine) => {
    const account = accounts.data?.find(({ id }) => sameId(id, account_id))
    return account ? accountLabel(account) : account_id
  }
  return (
    <DataTable
      label="Líneas del asiento"
      read={atHand(lines)}
      columns={[{ title: 'Cuenta', cell: accountOf }, ...AMOUNT_COLUMNS]}
      keyOf={({ id }) => id}
      empty="Este asiento no tiene líneas."
    />
  )
}
