/*
 * Draws the search field, the choices and the day range that narrow the sales history. It keeps no
 * state of its own: each control gets its props from the list's filter function under the name of
 * one filter, and the day range works on the whole filter object. What is chosen therefore lives
 * in the list that the parent passes in.
 */
import { useQuery } from '@tanstack/react-query'
import { DayRangeChoice } from '@/core/dates/DayRangeChoice'
import { AT_THE_COUNTER } from '@/store/orders/orderStatus'
import type { Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { isRestaurant } from '@/store/storeTraits'
import { SearchField } from '@/ui/fields/SearchField'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import type { SalesHistoryList } from './useSalesHistory'

/**
 * The values must match the order statuses that the history filters by; only the labels are free
 * to change.
 */
const STATUSES = [
  { value: 'completed', label: 'Completado' },
  { value: 'cancelled', label: 'Cancelado/Anulado' },
  { value: 'confirmed', label: 'Confirmado' },
  { value: 'pending', label: 'Pendiente' },
  { value: 'preparing', label: 'En preparación' },
  { value: 'ready', label: 'Listo' },
]
const PAYMENTS = [
  { value: 'paid', label: 'Pagado' },
  { value: 'unpaid', label: 'Impagado' },
]
/**
 * The value stays 'table' for both kinds of store and only the label differs, so the filter works
 * the same with or without tables.
 */
const typesOf = (hasTables: boolean) => [
  { value: 'pickup', label: 'Pickup / Local' },
  { value: 'delivery', label: 'Delivery' },
  { value: 'table', label: hasTables ? 'Mesa' : AT_THE_COUNTER },
]

export function HistoryFilters({ store, list }: { store: Store; list: SalesHistoryList }) {
  const { data: staff } = useQuery(storeQueries.staff(store.id))
  // Staff without a user_id are dropped, since there would be nothing to filter by. An empty
  // display name falls back to the username, then to the id. Until the staff has been read sellers
  // is undefined, and the seller choice stays away.
  const sellers = staff?.flatMap(({ user_id, display_name, username }) =>
    user_id ? { value: user_id, label: display_name || username || user_id } : [],
  )
  return (
    <div className="flex flex-wrap gap-2">
      <SearchField
        label="Buscar en el historial"
        placeholder="Buscar factura, cliente..."
        className="flex-1 basis-56 max-sm:basis-full"
        {...list.filter('q')}
      />
      <FilterChoice
        label="Estado"
        allLabel="Todos los estados"
        options={STATUSES}
        {...list.filter('status')}
      />
      <FilterChoice
        label="Pago"
        allLabel="Cualquier pago"
        options={PAYMENTS}
        {...list.filter('payment_status')}
      />
      <FilterChoice
        label="Tipo"
        allLabel="Cualquier tipo"
        options={typesOf(isRestaurant(store))}
        {...list.filter('type')}
      />
      {sellers && sellers.length > 0 && (
        <FilterChoice
          label="Vendedor"
          allLabel="Todos los vendedores"
          options={sellers}
          {...list.filter('seller_id')}
        />
      )}
      <DayRangeChoice value={list.filters} onChange={list.setFilters} />
    </div>
  )
}
