/*
 * Lists a store's customers with counters, filters, paging, selection and a few dialogs. One
 * register object feeds nearly all of it: the filter bar and both page bars act on it, the table
 * shows its rows, the counters show its totals, and the export uses its filters. The tiers are
 * read once here and shared by the import, the filters and the selection. Row buttons open a
 * dialog with their customer as its payload.
 */
import { useQuery } from '@tanstack/react-query'
import { BadgeCheck, Plus, ReceiptText, Users } from 'lucide-react'
import { formatCount } from '@/core/format'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { DashboardTabProps } from '@/store/dashboard'
import { type Customer, type CustomerList, customerQueries } from '@/store/people/customers'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Figure } from '@/ui/FigureCard'
import { IconButton } from '@/ui/IconButton'
import { DataTable } from '@/ui/lists/DataTable'
import { TabTitle } from '@/ui/TabTitle'
import { REGISTER_COLUMNS } from './customers/columns'
import { ContactsImport } from './customers/ContactsImport'
import { ExportButton, FilterBar, PageBar } from './customers/listControls'
import { useRegister } from './customers/useRegister'
import { useTierSelection } from './customers/useTierSelection'

/**
 * The three dialogs are imported dynamically, so their code stays out of the tab's own bundle.
 * Each loader picks a named export, which must keep its name.
 */
const CustomerOrdersModal = lazyPart(() =>
  import('./customers/CustomerOrdersModal').then((m) => m.CustomerOrdersModal),
)
const NewCustomerModal = lazyPart(() =>
  import('./customers/NewCustomerModal').then((m) => m.NewCustomerModal),
)
const VerifyCustomerModal = lazyPart(() =>
  import('./customers/VerifyCustomerModal').then((m) => m.VerifyCustomerModal),
)

/**
 * The first of each pair is a key of the list's `stats`. `as const` keeps these keys literal, so
 * TypeScript checks them against that type.
 */
const COUNTERS = [
  ['total_customers', 'Total clientes'],
  ['verified_phone', 'Verificados'],
  ['buyers', 'Compradores'],
  ['inactive', 'Inactivos'],
] as const

/**
 * Shows a dash in place of each number until there is a list, so that loading isn't mistaken for
 * zero customers.
 */
const Counters = ({ list }: { list: CustomerList | undefined }) => (
  <Card className="grid grid-cols-2 gap-4 sm:grid-cols-4">
    {COUNTERS.map(([name, label]) => (
      <Figure
        key={name}
        label={label}
        value={list ? formatCount(list.stats?.[name]) : '–'}
        colour={name === 'verified_phone' ? 'text-good' : undefined}
      />
    ))}
  </Card>
)

/**
 * The advice depends on why the table is empty: with filters on, loosening them may help; without
 * them, the store has to add or import someone.
 */
const NoCustomers = ({ isFiltered }: { isFiltered: boolean }) => (
  <Card>
    <EmptyState icon={<Users />} title="No hay clientes registrados.">
      {isFiltered ? (
        'Prueba con otra búsqueda u otros filtros.'
      ) : (
        <>
          Usa <b>+ Nuevo</b> o <b>Importar CSV</b> para comenzar.
        </>
      )}
    </EmptyState>
  </Card>
)

/** A store's customers. Staff who may see this tab may also change the register. */
export function ClientsTab({ dashboard: { store } }: DashboardTabProps) {
  // Both page bars get this same object, so the one above the table and the one below it can't
  // disagree. The lower one has its own label to tell them apart.
  const register = useRegister(store.id)
  const tiers = useQuery(customerQueries.tiers(store.id))
  // Takes the whole tiers query, whereas the import and the filter bar get only its data.
  const selection = useTierSelection(store.id, tiers)
  // The type maps each dialog to what it opens with. Creating needs nothing, hence the empty
  // object; verifying and orders carry the clicked row's customer, which comes back as the second
  // argument of the dialog's render function.
  const dialogs = useDialogPile<{ create: object; verify: Customer; orders: Customer }>()
  return (
    <div className="grid grid-cols-1 gap-4">
      <TabTitle title="Clientes">
        <ExportButton store={store} filters={register.filters} />
        <ContactsImport storeId={store.id} tiers={tiers.data} />
        <Button size="small" icon={<Plus />} onClick={() => dialogs.open('create', {})}>
          Nuevo
        </Button>
      </TabTitle>
      <Counters list={register.read.data} />
      <FilterBar register={register} tiers={tiers.data} />
      <PageBar register={register} />
      <DataTable
        label="Clientes"
        read={register.rows}
        failure="No pudimos cargar los clientes"
        empty={<NoCustomers isFiltered={register.isFiltered} />}
        columns={REGISTER_COLUMNS}
        keyOf={({ user_id }) => user_id}
        isDense
        pinsActions
        selection={selection}
        actions={(customer) => (
          <div className="flex">
            <IconButton
              isPlain
              label="Verificar"
              icon={<BadgeCheck />}
              onClick={() => dialogs.open('verify', customer)}
            />
            <IconButton
              isPlain
              label="Ver pedidos"
              icon={<ReceiptText />}
              onClick={() => dialogs.open('orders', customer)}
            />
          </div>
        )}
      />
      <PageBar register={register} label="Páginas, al pie" />

      <PiledDialog of={dialogs} name="create">
        {(control) => <NewCustomerModal {...control} storeId={store.id} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="verify">
        {(control, customer) => (
          <VerifyCustomerModal {...control} storeId={store.id} customer={customer} />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="orders">
        {(control, customer) => (
          <CustomerOrdersModal {...control} storeId={store.id} customer={customer} />
        )}
      </PiledDialog>
    </div>
  )
}
