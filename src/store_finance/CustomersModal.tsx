/*
 * A dialog that lists all of a store's customers, lets staff change each one's tier, and imports
 * contacts from a CSV file. The list comes from one large read; for a long register, a small first
 * page stands in until that read ends. Both writes name the reads they make stale, so the table
 * catches up through its queries and not through local state.
 */
import { useQuery } from '@tanstack/react-query'
import { Upload, Users } from 'lucide-react'
import { useState } from 'react'
import { countOf } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { loadCode } from '@/core/screens/loadCode'
import { searchIn } from '@/core/search'
import type { WireId } from '@/core/wire'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import type { DashboardDialogProps } from '@/store/dashboard'
import {
  type Customer,
  customerQueries,
  readsOfCustomers,
  readsOfTiers,
} from '@/store/people/customers'
import { storeQueries } from '@/store/storeQueries'
import { EmptyState } from '@/ui/EmptyState'
import { FileButton } from '@/ui/fields/FileButton'
import { SearchField } from '@/ui/fields/SearchField'
import { SelectField } from '@/ui/fields/SelectField'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { hasFailed, partOf } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { QuietLine } from '@/ui/TitledCard'
import { DiscountLine, NameCell, percentOf, PURCHASE_COLUMNS } from './customers/columns'

/** With this many customers, the whole list takes seconds on mobile data. */
const LONG_REGISTER = 500
/**
 * A list of exactly 50 has no search field; one of 51 does.
 */
const MOST_WITHOUT_SEARCH = 50
/**
 * The first page unfiltered: ten rows, enough to fill the table while the full list is on its way.
 */
const FIRST_ROWS = { page: 1, limit: 10, search: '', status: 'all', source: '', tier_id: '' }
/**
 * Which texts of a customer the search looks at. A phone stored as +58412… is also found by typing
 * 0412….
 */
const customerSearch = searchIn(
  ({ display_name, full_name, username, ci_full, phone, email }: Customer) => [
    display_name,
    full_name,
    username,
    ci_full,
    email,
    phone,
    // As the number is dialled within the country.
    phone?.replace('+58', '0'),
  ],
)

/** All customers. The first rows of a long register are shown while the rest is being read. */
function useWholeRegister(storeId: WireId) {
  // The count decides only whether a first page is wanted too; the full list is requested in any
  // case, without waiting for the count.
  const count = toNumber(useQuery(storeQueries.metrics(storeId)).data?.customers_count)
  const all = useQuery(customerQueries.all(storeId))
  // With 800 customers and no answer yet this is true. It turns false when the full list arrives
  // and also when it fails, so a failure is shown instead of ten rows that look complete.
  const isAwaited = count >= LONG_REGISTER && all.data === undefined && !hasFailed(all)
  const first = useQuery({ ...customerQueries.page(storeId, FIRST_ROWS), enabled: isAwaited })
  // An `awaitedCount` is returned only along with first rows. If the first page is empty or not
  // here yet, the full read is returned, still loading.
  return isAwaited && first.data?.clients?.length
    ? { read: partOf(first, ({ clients }) => clients ?? []), awaitedCount: count }
    : { read: all }
}

/**
 * A hook, although it is called inside the table's props: that call must stay unconditional, as
 * React needs the same hooks on each render.
 */
function useColumns(storeId: WireId): Column<Customer>[] {
  const tiers = useQuery(customerQueries.tiers(storeId)).data
  const change = useWrite({
    // The body states the resulting tier and discount, not a change to them, so sending it twice
    // ends in the same state.
    send: ({ user_id, tier_id, discount_override_percentage }: Customer) =>
      orSentAgain(() =>
        http.patch(apiPath`/api/store/${storeId}/customers/${user_id}/tier`, {
          tier_id,
          discount_override_percentage,
        }),
      ),
    // Ties a running write to its customer, so only that row's tier field is disabled meanwhile.
    rowOf: ({ user_id }) => user_id,
    refreshes: readsOfCustomers(storeId),
    success: (_, { display_name, username }) =>
      `Nivel actualizado: ${display_name || username || 'Sin nombre'}`,
    failure: 'Error al actualizar nivel',
  })
  // Stays undefined until the tiers are read, which is what makes the cell fall back to the
  // customer's own tier. Ids become text because the field compares text values.
  const options = tiers?.map((tier) => ({
    value: String(tier.id),
    label: `${tier.name} (${percentOf(tier)})`,
  }))
  // Until the tiers are read, a customer's own tier is shown, not "Sin nivel".
  const ownTier = ({ tier_id, tier_name }: Customer) =>
    tier_id ? [{ value: String(tier_id), label: tier_name ?? '…' }] : []
  return [
    { title: 'Cliente', cell: (customer) => <NameCell customer={customer} /> },
    {
      title: 'Contacto',
      cell: ({ phone, email }) => (
        <>
          {phone || '—'}{' '}
          <span className="text-note wrap-anywhere text-soft @lg:block">{email || '—'}</span>
        </>
      ),
    },
    {
      title: 'Nivel / Descuento',
      // The new tier is laid over the whole customer, so the existing discount override is sent
      // along unchanged. A customer without a tier gives '', which shows the placeholder.
      cell: (customer) => (
        <>
          <SelectField
            label={`Nivel de ${customer.display_name || 'Sin nombre'}`}
            isLabelHidden
            className="w-64 max-w-full"
            placeholder="Sin nivel"
            options={options ?? ownTier(customer)}
            value={String(customer.tier_id ?? '')}
            disabled={change.isRunningFor(customer.user_id)}
            onChange={(tier_id) => void change.run({ ...customer, tier_id })}
          />
          <DiscountLine customer={customer} words="desc. aplicado" />
        </>
      ),
    },
    ...PURCHASE_COLUMNS,
  ]
}

/** The dialog's content. It exists, and reads, only while the dialog is open. */
function Register({ storeId }: { storeId: WireId }) {
  const { read, awaitedCount } = useWholeRegister(storeId)
  // Filters in the browser, over the rows already read. That is why the field is hidden while only
  // the first ten are here: a search would miss everyone else.
  const [search, setSearch] = useState('')
  return (
    <>
      {!awaitedCount && read.data && read.data.length > MOST_WITHOUT_SEARCH && (
        <SearchField
          label="Buscar cliente"
          className="mb-3 sm:max-w-md"
          value={search}
          onChange={setSearch}
        />
      )}
      <DataTable
        label="Todos los clientes"
        read={read}
        failure="No pudimos cargar los clientes"
        empty={
          <EmptyState icon={<Users />} title="No hay clientes registrados.">
            Importa un archivo CSV de Google Contacts para comenzar.
          </EmptyState>
        }
        columns={useColumns(storeId)}
        keyOf={({ user_id }) => user_id}
        keeps={customerSearch(search)}
      />
      {awaitedCount && <QuietLine>Cargando {countOf(awaitedCount, 'cliente')}…</QuietLine>}
    </>
  )
}

export function CustomersModal({
  dashboard: { store },
  isOpen,
  onClose,
}: DashboardDialogProps<'customers'>) {
  const importing = useWrite({
    send: async (file: File) => {
      // The import code is fetched only once a file is picked. As this is part of the send, a
      // failed download fails the write too.
      const { importFile } = await loadCode(() => import('./customers/importFile'))
      return importFile(store.id, file)
    },
    refreshes: readsOfTiers(store.id),
    // With 12 new, 3 known and none left over, the message stops there; with 4 left over, a second
    // sentence gives their number.
    success: ({ imported, existing, left }) =>
      `Importación completada: ${imported} nuevos, ${existing} existentes.${left > 0 ? ` ${countOf(left, 'contacto')} sin importar.` : ''}`,
    failure: 'Error al importar contactos',
  })
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title="Gestión de Clientes"
      note="Administra los niveles y descuentos de tus clientes."
      width="full"
      ignoresBackdrop
    >
      <div className="flex justify-end pb-3">
        <FileButton
          accept=".csv"
          icon={<Upload />}
          isBusy={importing.isRunning}
          onPick={(file) => void importing.run(file)}
        >
          {importing.isRunning ? 'Importando...' : 'Importar CSV'}
        </FileButton>
      </div>
      <Register storeId={store.id} />
    </Dialog>
  )
}
