/*
 * Gives a field seller one screen for the clients, the commissions and the ways to register, edit,
 * remove or order for a client. The search and the status live in the address and form part of the
 * clients' query, so changing them reads another list. Rows open dialogs through one shared pile,
 * and removal goes through a confirmation and a write that refreshes the lists. The commission
 * summary is read once and used twice, for the figures at the top and the best clients at the
 * bottom.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { Plus } from 'lucide-react'
import { formatAmount, formatCount, formatUsd, withAside } from '@/core/format'
import { useListAddress } from '@/core/links/useListAddress'
import { http } from '@/core/net/http'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { sameId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import type { DashboardTabProps } from '@/store/dashboard'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { SearchField } from '@/ui/fields/SearchField'
import { SelectField } from '@/ui/fields/SelectField'
import { FigureCard } from '@/ui/FigureCard'
import { List, ListRow } from '@/ui/lists/List'
import { Loaded, LoadedList } from '@/ui/lists/Loaded'
import { Skeleton } from '@/ui/Skeleton'
import { TabTitle } from '@/ui/TabTitle'
import { LoadingNote } from '../frame/LoadingNote'
import type { OfflineClient, SellerCommissionSummary } from '../sellerRecords'
import { type ClientDialogs, ClientRow } from './ClientRow'
import { clientPath, clientsOf, sellerQueries } from './queries'

/**
 * The two dialogs are loaded apart from the tab, so the list doesn't wait for the code of forms
 * that may not be opened.
 */
const OfflineClientForm = lazyPart(() =>
  import('./OfflineClientForm').then((m) => m.OfflineClientForm),
)
const SellerOrderDialog = lazyPart(() =>
  import('./SellerOrderDialog').then((m) => m.SellerOrderDialog),
)

/**
 * The values go to the server's query as they are; 'active' is also the default of the filter
 * below.
 */
const STATUSES = [
  { value: 'active', label: 'Activos' },
  { value: 'inactive', label: 'Inactivos' },
  { value: 'all', label: 'Todos' },
]

/** A field seller's clients, and the commissions from selling to them. */
export function SellerTab({ dashboard: { store } }: DashboardTabProps) {
  // With filters at their defaults, an empty list says that there are no clients yet; with others,
  // it says that nothing matched.
  const list = useListAddress('sellers', { filters: { search: '', status: 'active' } })
  const { search, status } = list.filters
  // Doesn't depend on the filters, so the figures stay the same while the list is searched.
  const summary = useQuery(sellerQueries.commissions(store.id))
  // Each text typed in the search has its own query key. Keeping the previous rows until the new
  // ones arrive prevents the list from giving way to a loading note at each change.
  const clients = useQuery({
    ...sellerQueries.clients(store.id, search, status),
    placeholderData: keepPreviousData,
  })
  // One pile serves both dialogs, and its type ties each name to what it must be opened with. The
  // button above the list passes an empty object, which makes the form one for a new client.
  const dialogs = useDialogPile<ClientDialogs>()
  // Shared by all rows, which is why the client is an argument of `run` and not fixed here.
  const removal = useWrite({
    send: (client: OfflineClient) =>
      orFoundInPlace<unknown>(http.delete(clientPath(store.id, client)), async () => {
        // When it is unclear whether the deletion arrived, the active clients with this phone are
        // read afresh. The phone only keeps that list short.
        const left = await readNow(sellerQueries.clients(store.id, client.phone ?? '', 'active'))
        // The id decides, since another client may have the same phone. Being gone from the active
        // ones counts as deleted.
        return !left.some(({ id }) => sameId(id, client.id))
      }),
    // Tells the removals apart by client, as the same write serves the whole list.
    rowOf: ({ id }) => id,
    refreshes: [clientsOf(store.id)],
    success: 'Cliente eliminado',
    failure: 'Error al eliminar',
  })
  // Nothing is sent until the question is confirmed. It names the shop and its phone, so that a
  // press on the wrong row is noticed. The promise is dropped on purpose, as the write has its own
  // messages for success and failure.
  const remove = (client: OfflineClient) => {
    const whom = withAside(client.store_name, client.phone_normalized || client.phone)
    if (window.confirm(`¿Eliminar este cliente?\n${whom}`)) void removal.run(client)
  }

  return (
    <>
      <TabTitle title="Vendedores">
        <Button size="small" icon={<Plus />} onClick={() => dialogs.open('form', {})}>
          Nuevo Cliente
        </Button>
      </TabTitle>
      <Loaded
        read={summary}
        skeleton={<Skeleton className="h-48 sm:h-28" />}
        failure="No se pudieron cargar tus comisiones."
      >
        {(figures) => <SellerFigures {...figures} />}
      </Loaded>
      <div className="grid grid-cols-[1fr_8rem] items-center gap-2">
        <SearchField label="Buscar por teléfono o tienda..." {...list.filter('search')} />
        <SelectField label="Estado" isLabelHidden options={STATUSES} {...list.filter('status')} />
      </div>
      <LoadedList
        read={clients}
        label="Clientes"
        skeleton={<LoadingNote>Cargando clientes…</LoadingNote>}
        failure="No se pudieron cargar los clientes."
        empty={
          <p className="py-8 text-center text-soft">
            {list.isFiltered ? (
              'Sin resultados para los filtros aplicados.'
            ) : (
              <>
                No hay clientes registrados. Agrega uno con <strong>+ Nuevo Cliente</strong>.
              </>
            )}
          </p>
        }
      >
        {(client) => (
          <ClientRow key={client.id} {...{ client, dialogs }} onRemove={() => remove(client)} />
        )}
      </LoadedList>
      {summary.data && <TopClients {...summary.data} />}

      <PiledDialog of={dialogs} name="form">
        {(control, { client }) => (
          <OfflineClientForm {...control} storeId={store.id} client={client} />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="order">
        {(control, client) => <SellerOrderDialog {...control} storeId={store.id} client={client} />}
      </PiledDialog>
    </>
  )
}

/**
 * Takes the whole summary as props, so it is drawn only once that has been read. The fires are a
 * plain amount, while the income is formatted as dollars.
 */
const SellerFigures = (summary: SellerCommissionSummary) => (
  <FigureCard
    figures={[
      {
        label: 'Fuegos (comisiones)',
        value: formatAmount(summary.total_commission_fires),
        colour: 'text-accent',
      },
      { label: 'Ingresos (90 días)', value: formatUsd(summary.total_commission_usdt) },
      { label: 'Pedidos totales', value: formatCount(summary.total_orders) },
      { label: 'Pagados', value: formatCount(summary.paid_orders), colour: 'text-accent' },
    ]}
  />
)

/**
 * A missing list and an empty one are treated alike: the section is left out with its title. The
 * clients keep the order of the summary.
 */
const TopClients = ({ top_clients }: SellerCommissionSummary) =>
  top_clients?.length ? (
    <Section title="Top Clientes">
      <List label="Top Clientes">
        {top_clients.map(({ id, store_name, order_count, total_usdt }) => (
          <ListRow
            key={id}
            title={store_name}
            end={`${formatCount(order_count)} ped • ${formatUsd(total_usdt)}`}
          />
        ))}
      </List>
    </Section>
  ) : null
