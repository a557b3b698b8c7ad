import type { Store } from './records'

export const isRestaurant = ({ store_type }: Store): boolean => store_type === 'restaurante'

/** Agencies older than the kind "viajes" are known by their name. */
export const sellsTrips = ({ store_type, slug, name }: Store): boolean =>
  /\b(viajes|travel|turismo|tours?)\b/i.test([store_type, slug, name].join(' '))

/** "usdt (usdt, fires)": the base currency, and those that the store accepts. */
export function currencyConfigLabel({ currency_config: config }: Store): string {
  if (typeof config === 'string') return config || 'coins'
  const base = config?.base || 'coins'
  const accepted = Array.isArray(config?.accepted) ? config.accepted : []
  return accepted.length > 0 ? `${base} (${accepted.join(', ')})` : base
}

/** What stands for the store in the name of each file that it exports. */
export const storeCsvPrefix = ({ slug, id }: Store): string => String(slug || id || 'store')
