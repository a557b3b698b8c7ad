import type { User } from '@/core/session/user'
import type { WireId } from '@/core/wire'
import type { Product, ProductCategory, Store } from '@/store/records'
import type { Chance } from './chance.ts'
import type { Clock } from './clock.ts'
import type { Treasury } from './treasury.ts'

/** All that the back end remembers. Each family of calls adds its own part. */
export interface World {
  clock: Clock
  chance: Chance
  treasury: Treasury
}

/** A user with the fields that only the back end knows. */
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

/** A store with all that it sells. */
export interface StoredStore extends Store {
  categories: ProductCategory[]
  products: Product[]
  /** Deleted products, which orders still refer to. */
  archived?: Product[]
  /** The ids of the malls, fairs and events where the store is. */
  place_ids?: WireId[]
}
