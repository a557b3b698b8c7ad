import type { Store, StoreSettings } from './records'

export const isRestaurant = ({ store_type }: Store): boolean => store_type === 'restaurante'

export const TAKES_NO_ORDERS = 'Esta tienda está inactiva. No recibe órdenes.'
export const takesOrders = ({ subscription_status }: Store): boolean =>
  subscription_status !== 'inactive'

/** A neighbour's garage sale is stored as a store too, but is shown in the community lobby. */
export const isGarageSale = ({ slug }: Pick<Store, 'slug'>): boolean =>
  slug?.startsWith('garage-sale') ?? false

/** The number of tables; 0 if the till works without them. */
export function tablesCountOf(settings: StoreSettings | undefined): number {
  const count = Number.parseInt(String(settings?.tables_count ?? settings?.tablesCount), 10)
  return count > 0 ? count : 0
}

/** Whether the store sells trips. Agencies older than the kind "viajes" are recognised by their name. */
export const sellsTrips = ({ store_type, slug, name }: Store): boolean =>
  /\b(viajes|travel|turismo|tours?)\b/i.test([store_type, slug, name].join(' '))

/** "usdt (usdt, fires)": the base currency, then the accepted ones. */
export function currencyConfigLabel({ currency_config: config }: Store): string {
  if (typeof config === 'string') return config || 'coins'
  const base = config?.base || 'coins'
  const accepted = Array.isArray(config?.accepted) ? config.accepted : []
  return accepted.length > 0 ? `${base} (${accepted.join(', ')})` : base
}

/** Begins the name of each file that the store exports. */
export const storeCsvPrefix = ({ slug, id }: Store): string => String(slug || id || 'store')

/** The currencies in which a store shows its prices and is paid; the main one first. */
export function displayCurrenciesOf(settings: StoreSettings | undefined): string[] {
  const chosen: unknown = settings?.catalog_display_currencies
  if (Array.isArray(chosen) && chosen.length > 0) return chosen as string[]
  return [(!chosen && settings?.catalog_display_currency) || 'usdt']
}

/** The roles that are told of customers' messages. There always is one. */
export function notifiedRolesOf(stored: unknown): string[] {
  const roles = (Array.isArray(stored) ? stored : [])
    .map((role) => (typeof role === 'string' ? role.trim() : ''))
    .filter(Boolean)
  return roles.length > 0 ? roles : ['owner', 'admin', 'marketing']
}
