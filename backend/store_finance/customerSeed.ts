import { plainText } from '@/core/search'
import type { WireId } from '@/core/wire'
import { type Customer, type CustomerTier, OLD_CUSTOMERS_TIER } from '@/store/people/customers'
import { PEOPLE, STORES } from '../server/people.ts'

/**
 * A customer of a store. Name, phone and e-mail come from their account; without one, the store
 * keeps them.
 */
export interface StoredCustomer extends Customer {
  store_id: WireId
  user_id: string
  /**
   * The id that the customer had before they bought with an account. A sale set aside at a till
   * still uses it.
   */
  entered_as?: string
  verified_email_at?: string
}

export interface CustomersState {
  /** By store id. */
  customerTiers: Record<string, CustomerTier[]>
  storeCustomers: StoredCustomer[]
}

declare module '../server/world.ts' {
  interface World extends CustomersState {}
}

const FIRST_NAMES =
  'Alba Bruno Celia Darío Elena Félix Gladys Héctor Irene Jesús Karina Lorenzo Nelly'.split(' ')
const LAST_NAMES =
  'Acosta Briceño Colmenares Duque Escalona Fuentes Guerra Hurtado Infante Jaimes Lugo Medina Nieves Ortega Parra Quintero Rangel'.split(
    ' ',
  )
const SOURCES = ['import', 'pos', 'import', 'seller'] as const

/** A customer of the bakery. Each number gives another one. */
export function neighbour(number: number): StoredCustomer {
  const first = FIRST_NAMES[number % FIRST_NAMES.length]!
  const source = SOURCES[number % SOURCES.length]
  return {
    id: `customer-vecino-${number}`,
    user_id: `vecino-${number}`,
    store_id: STORES.espiga.id,
    full_name: `${first} ${LAST_NAMES[number % LAST_NAMES.length]}`,
    ci_full: source === 'import' ? null : `V-${14_000_000 + number * 317}`,
    phone: `+58426${7_000_000 + number}`,
    email: number % 3 === 0 ? `${plainText(first)}${number}@correo.example` : null,
    source,
    tier_id: source === 'import' ? 'tier-antiguos' : null,
    is_phone_verified: number % 5 === 0,
  }
}

const withAccount = ({ id }: { id: string }, tier_id: string): StoredCustomer => ({
  id: `customer-${id}`,
  user_id: id,
  store_id: STORES.espiga.id,
  source: 'user',
  tier_id,
})

export const customersState = (): CustomersState => ({
  customerTiers: {
    [STORES.espiga.id]: [
      { id: 'tier-frecuente', name: 'Frecuente', discount_percentage: 0 },
      { id: 'tier-mayorista', name: 'Mayorista', discount_percentage: 0 },
      { id: 'tier-antiguos', name: OLD_CUSTOMERS_TIER, discount_percentage: 0, is_internal: true },
    ],
  },
  storeCustomers: [
    withAccount(PEOPLE.maria, 'tier-frecuente'),
    withAccount(PEOPLE.valeria, 'tier-mayorista'),
    {
      id: 'customer-pedro',
      user_id: 'cliente-pedro',
      store_id: STORES.espiga.id,
      full_name: 'Pedro Salas',
      ci_full: 'V-12987654',
      phone: '+584125550177',
      source: 'pos',
      is_cai: true,
    },
    ...Array.from({ length: 211 }, (_, number) => neighbour(number)),
  ],
})
