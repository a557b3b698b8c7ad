import type { User } from '@/core/session/user'
import type { WireId } from '@/core/wire'
import type { Product, ProductCategory, Store } from '@/store/records'
import type { Chance } from './chance.ts'
import type { Clock } from './clock.ts'
import type { Treasury } from './treasury.ts'

/** Everything that the back end remembers: each family of calls adds a slice and seeds it. */
export interface World {
  clock: Clock
  chance: Chance
  treasury: Treasury
}

/** A user with what only the back end knows. */
export interface StoredUser extends Omit<
  User,
  'security_answer' | 'coins_balance' | 'fires_balance'
> {
  password: string | null
  security_answer: string | null
  has_google: boolean
  coins_balance: number
  fires_balance: number
}

/** The seeded stores with everything they sell. */
export interface StoredStore extends Store {
  categories: ProductCategory[]
  products: Product[]
  /** Deleted products that orders still name. */
  archived?: Product[]
  /** The malls, fairs and events in which it stands. */
  place_ids?: WireId[]
}
