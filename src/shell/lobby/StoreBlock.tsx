/*
 * Builds the lobby's shortcuts for one store from two sources: the role in the membership entry,
 * which is there at once, and the staff permissions, which are read separately. The role decides
 * on the inventory row, role and permissions together decide on the POS card, and permissions
 * alone decide on the workplace links. The sales card is shown for every role and learns from its
 * own query whether the reports may be read.
 */
import { useQuery } from '@tanstack/react-query'
import { CookingPot, LayoutDashboard, Motorbike, PackageMinus, ScanLine } from 'lucide-react'
import { useNavigate } from 'react-router'
import { formatCount, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import { statusOf } from '@/core/net/failures'
import { nameAmong, type StoreStaffEntry } from '@/store/people/staffMemberships'
import { useStoreStaff } from '@/store/people/staffPermissions'
import {
  hasDashboardAccess,
  hasDeliveryManage,
  hasKitchenAccess,
  hasPosAccess,
  isAtTheDesk,
  opensDashboard,
  type StaffPermissions,
} from '@/store/people/staffRights'
import { CardButton } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { List, ListRow } from '@/ui/lists/List'
import { Skeleton } from '@/ui/Skeleton'
import { lobbyQueries } from './queries'

/**
 * Roles that get the gift and loss row. They are also spread into SELLERS, so a role added here
 * can get the POS card too.
 */
const MANAGERS = ['owner', 'admin', 'manager']
const SELLERS = [...MANAGERS, 'seller', 'waiter', 'mesonero', 'delivery']

/**
 * A missing value shows a placeholder one line high, so the row keeps its height when the number
 * arrives.
 */
const Figure = ({ label, value }: { label: string; value?: string }) => (
  <span className="flex flex-wrap justify-between gap-x-2">
    {label}
    <span className="font-semibold text-ink">{value ?? <Skeleton className="h-[1lh] w-12" />}</span>
  </span>
)

/** A store's sales; a press opens its reports. */
function StoreKpiCard({
  store,
  name,
  isAlone,
}: {
  store: StoreStaffEntry & { name?: string }
  name: string
  /**
   * True when no POS card stands beside this one. If the query has then failed, the minimum height
   * is dropped, as there is no neighbour to match and the card has few lines; beside a POS card
   * the height stays.
   */
  isAlone: boolean
}) {
  const navigate = useNavigate()
  // An entry with an empty store_id falls back to its id. The query does not retry, so a 403
  // disables the card after the first answer.
  const { data, isPending, isError, error } = useQuery(
    lobbyQueries.sales(store.store_id || store.id),
  )
  // Undefined until an answer brings totals. The block of figures then appears only while the
  // query is pending, with placeholders; after a failure without earlier data it is left out.
  const totals = data?.totals
  return (
    <CardButton
      // Disabled for members who may not read the reports.
      disabled={statusOf(error) === 403}
      onClick={() => void navigate(paths.dashboard(store.store_slug, 'reports'))}
      className={cx('flex flex-col', !(isAlone && isError) && 'min-h-50')}
    >
      <span className="text-note font-medium text-soft">Ingresos de la tienda</span>
      <span className="line-clamp-2 font-semibold">{name || store.name || 'Mi tienda'}</span>
      <span className="min-h-[2lh] text-note text-faint sm:min-h-[1lh]">
        {isPending ? 'Cargando…' : isError ? 'Sin acceso a reportes' : 'Ventas, órdenes y comisión'}
      </span>
      {(isPending || totals) && (
        <span className="mt-auto grid gap-0.5 pt-2 text-note text-soft">
          Ventas
          <span className="text-title text-ink">
            {totals ? formatUsd(totals.total_sales_usdt) : <Skeleton className="h-[1lh] w-28" />}
          </span>
          <Figure label="Órdenes" value={totals && formatCount(totals.order_count_completed)} />
          <Figure label="Comisión" value={totals && formatUsd(totals.commission_usdt)} />
        </span>
      )}
    </CardButton>
  )
}

/** Links for members whom the cards lead nowhere: to the kitchen, the deliveries or the offers. */
function workplacesOf(staff: StaffPermissions | null | undefined, slug: string) {
  // Each link carries its own condition, and the filter at the end drops those that do not hold.
  // For example, a member with kitchen access but no dashboard access gets "Cocina", while one
  // with both does not. An empty result makes the block leave out the whole list.
  return [
    {
      title: 'Cocina',
      icon: <CookingPot />,
      path: paths.kitchen(slug),
      isShown: hasKitchenAccess(staff) && !hasDashboardAccess(staff),
    },
    {
      title: 'Entregas',
      icon: <Motorbike />,
      path: paths.transport,
      isShown: hasDeliveryManage(staff) && !isAtTheDesk(staff),
    },
    {
      title: 'Panel de tienda',
      icon: <LayoutDashboard />,
      path: paths.dashboard(slug),
      isShown: opensDashboard(staff) && !isAtTheDesk(staff),
    },
  ].filter(({ isShown }) => isShown)
}

/** Shortcuts into a store where the user works, as far as their role and rights allow. */
export function StoreBlock({
  store,
  stores,
}: {
  store: StoreStaffEntry
  /** All stores where the user works. */
  stores: readonly StoreStaffEntry[]
}) {
  const navigate = useNavigate()
  const { store_slug, role } = store
  // Undefined as long as no permissions have been read, which the next line treats differently
  // from null.
  const { data: staff } = useStoreStaff(store_slug)
  // The role must be in SELLERS in any case. Until permissions are read, it is enough by itself,
  // so a waiter sees the POS card at once; the card goes away if the permissions then turn out to
  // lack POS access. A null is passed to hasPosAccess like any other value.
  const sells = SELLERS.includes(role) && (staff === undefined || hasPosAccess(staff))
  const workplaces = workplacesOf(staff, store_slug)
  const name = nameAmong(stores, store)
  // False when the user works in a single store, where a name would tell nothing apart. With two
  // stores and the name "Centro", the inventory row reads "Centro · Ajustar inventario con clave
  // de tienda"; with one, the filter removes the false and only the second part remains.
  const which = stores.length > 1 && name
  const open = <span className="text-accent">Abrir</span>
  return (
    <div className="grid gap-3">
      {MANAGERS.includes(role) && (
        <List>
          <ListRow
            icon={<PackageMinus />}
            title="Regalos/Pérdidas"
            note={[which, 'Ajustar inventario con clave de tienda'].filter(Boolean).join(' · ')}
            end={open}
            onPress={() => void navigate(`${paths.dashboard(store_slug)}?openGiftLoss=1`)}
          />
        </List>
      )}
      {/* A high amount in large letters needs a line of its own. */}
      <div className="flex flex-wrap gap-3 *:min-w-min *:flex-1">
        <StoreKpiCard {...{ store, name }} isAlone={!sells} />
        {sells && (
          <CardButton
            onClick={() => void navigate(paths.pos(store_slug))}
            className="flex flex-col"
          >
            <ScanLine className="size-7 text-accent" />
            <span className="mt-auto pt-2 text-title">POS</span>
            <span className="font-medium">Cobrar en caja</span>
            <span className="text-note text-faint">Acceso rápido a ventas y facturación</span>
          </CardButton>
        )}
      </div>
      {workplaces.length > 0 && (
        <List>
          {workplaces.map(({ title, icon, path }) => (
            <ListRow
              key={title}
              {...{ title, icon }}
              note={which}
              end={open}
              onPress={() => void navigate(path)}
            />
          ))}
        </List>
      )}
    </div>
  )
}
