/*
 * Lists a store's bank accounts and offers a form that creates one. The form keeps its values as
 * typed text, checks them, converts them into a request and hands that to a checked write. The
 * folded form, the kept fields and the write all go by the name from `newAccountOf`, so the three
 * have to keep using the same one. A successful write refreshes the list and the journal, and
 * `onSaved` from the folded form is passed on as its success callback.
 */
import { useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import type { BankAccount, BankAccountCreateRequest } from '../bookRecords'
import { FoldedForm, FormCard, Loading, SaveRow } from './pieces'
import { bookQueries, booksPath, journalOf } from './queries'
import type { SectionProps } from './section'
import { bs, usd } from './texts'

/**
 * `as const` keeps each value a literal type, like the words that `account_type` accepts; without
 * it they would widen to `string`.
 */
const TYPES = [
  { value: 'checking', label: 'Corriente' },
  { value: 'savings', label: 'Ahorro' },
  { value: 'cash', label: 'Caja' },
] as const
const CURRENCIES = [
  { value: 'usdt', label: 'USDT' },
  { value: 'usd', label: 'USD' },
  { value: 'bs', label: 'Bs' },
] as const

/** The name under which a new account's fields are kept while its number is looked up in the bank's app. */
const newAccountOf = (storeId: WireId) => `bank-account:${storeId}`

/**
 * `canManageAccounting` goes to the creation form only; the list is read and shown whatever its
 * value. An empty list counts as loaded and gets a sentence of its own instead of an empty grid.
 */
export function BankAccounts({ storeId, canManageAccounting }: SectionProps) {
  const banks = useQuery(bookQueries.banks(storeId))
  return (
    <>
      <FoldedForm
        opener="Nueva Cuenta"
        isAllowed={canManageAccounting}
        keptAs={newAccountOf(storeId)}
      >
        {(onSaved) => <BankForm {...{ storeId, onSaved }} />}
      </FoldedForm>
      <Loaded
        read={banks}
        failure="No pudimos cargar las cuentas bancarias"
        skeleton={<Loading>Cargando cuentas bancarias...</Loading>}
      >
        {(accounts) =>
          accounts.length === 0 ? (
            <NoRows>No hay cuentas bancarias registradas.</NoRows>
          ) : (
            <ul aria-label="Cuentas bancarias" className="grid grid-cols-1 gap-3 @xl:grid-cols-2">
              {accounts.map((account) => (
                <li key={account.id} className="grid">
                  <BankCard account={account} />
                </li>
              ))}
            </ul>
          )
        }
      </Loaded>
    </>
  )
}

/**
 * The number falls back with `||` and not `??`, so an empty string shows "Sin número" just as
 * `null` does.
 */
const BankCard = ({ account }: { account: BankAccount }) => (
  <Card className="grid content-between gap-3 wrap-anywhere">
    <div>
      <div className="flex items-start justify-between gap-3">
        <h3 className="text-section">{account.bank_name}</h3>
        <Badge tone={account.is_active ? 'good' : 'bad'}>
          {account.is_active ? 'Activa' : 'Inactiva'}
        </Badge>
      </div>
      <p className="text-note text-soft">
        {account.account_type} • {account.account_number || 'Sin número'}
      </p>
    </div>
    <Figures
      figures={[
        { label: 'Saldo USD', value: <b>{usd(account.current_balance_usdt)}</b> },
        { label: 'Saldo Bs', value: <b>{bs(account.current_balance_bs)}</b> },
      ]}
    />
  </Card>
)

/**
 * The fields as they stand in the form. The opening balances are text, so an empty or half-typed
 * figure can be held, and a missing account number is an empty string here, which becomes `null`
 * only on sending.
 */
interface BankValues extends Pick<BankAccount, 'bank_name' | 'account_type' | 'currency'> {
  account_number: string
  opening_balance_usdt: string
  opening_balance_bs: string
}

/** Creates an account. It can't be removed, so after a lost answer the list tells whether it exists. */
function useCreateBankAccount(storeId: WireId, onSuccess: () => void) {
  // The same query options serve for looking the account up and for the refresh afterwards, so the
  // check reads the very list that the screen shows.
  const banks = bookQueries.banks(storeId)
  return useCheckedWrite({
    name: newAccountOf(storeId),
    send: (account: BankAccountCreateRequest) =>
      http.post<unknown>(booksPath(storeId, 'bank-accounts'), account),
    ...byNewRow({
      read: () => readNow(banks),
      // Only the bank's name is compared, not the number, type or currency. It is the name as it
      // was sent, which the form has trimmed: " Banco A " is sent, and looked for, as "Banco A".
      fits: ({ bank_name }, account: BankAccountCreateRequest) => bank_name === account.bank_name,
    }),
    // The opening balance makes an entry in the journal.
    refreshes: [banks.queryKey, journalOf(storeId)],
    success: 'Cuenta bancaria creada',
    failure: 'Error al crear cuenta',
    onSuccess,
  })
}

/**
 * Submitting leads from `check` to `send`, which starts `creation.run`. While `creation.open`
 * holds anything, `isReady` is false, so the form knows that an earlier creation is not settled
 * yet.
 */
function BankForm({ storeId, onSaved }: { storeId: WireId; onSaved: () => void }) {
  const creation = useCreateBankAccount(storeId, onSaved)
  const form = useKeptForm<BankValues>({
    keptAs: newAccountOf(storeId),
    lastsMs: AN_HOUR_MS,
    initial: {
      bank_name: '',
      account_number: '',
      account_type: 'checking',
      currency: 'usdt',
      opening_balance_usdt: '',
      opening_balance_bs: '',
    },
    // A field's entry is its message, or `false` when there is no objection. A name of three
    // spaces trims to an empty string and gets the message; "Banco A" gives `false`. The other
    // fields are not checked here.
    check: ({ bank_name }) => ({ bank_name: !bank_name.trim() && 'Nombre del banco requerido' }),
    // The typed values are spread first so that the converted ones below replace them; in the
    // reverse order the balances would go out as text. The account number is passed on as typed,
    // unless it is empty.
    send: (values) =>
      creation.run({
        ...values,
        bank_name: values.bank_name.trim(),
        account_number: values.account_number || null,
        opening_balance_usdt: toNumber(values.opening_balance_usdt),
        opening_balance_bs: toNumber(values.opening_balance_bs),
      }),
    isReady: creation.open === undefined,
  })
  return (
    <FormCard
      title="Nueva Cuenta Bancaria"
      {...{ form, creation }}
      says={({ bank_name }) => `Estamos comprobando si la cuenta de ${bank_name} ya existe.`}
    >
      <TextField label="Banco" {...form.field('bank_name')} />
      <TextField label="Número de cuenta" autoComplete="off" {...form.field('account_number')} />
      <SelectField label="Tipo" options={TYPES} {...form.field('account_type')} />
      <SelectField label="Moneda" options={CURRENCIES} {...form.field('currency')} />
      <MoneyField
        isCompact
        label="Saldo apertura USD"
        sign="$"
        {...form.field('opening_balance_usdt')}
      />
      <MoneyField
        isCompact
        label="Saldo apertura Bs"
        sign="Bs"
        {...form.field('opening_balance_bs')}
      />
      <SaveRow {...form.submitButton} />
    </FormCard>
  )
}
