/*
 * Provides the starting data of the garage sales and the id rule that ties a store to its
 * neighbour. The NEIGHBOURS table feeds both the stores and the post notes, and both take their
 * ids from idOf, so each seeded product finds its notes. The store id is only ever built, not
 * taken apart: neighbourOf builds it for one user after another until it matches.
 */
import type { ForbiddenWord } from '@/admin/offerRecords'
import type { GarageSaleCommunity, PostType } from '@/market/garageRecords'
import type { Product } from '@/store/records'
import { PEOPLE, type PersonName } from '../server/people.ts'
import type { StoredStore, World } from '../server/world.ts'
import type { PostNotes } from './garageSales.ts'

/**
 * Ids are positions plus 1, and NEIGHBOURS refers to them: community 3 is La Urbina. Reordering
 * the names would move the posts.
 */
export const seededCommunities = (): GarageSaleCommunity[] =>
  ['Chacao', 'La Candelaria', 'La Urbina', 'Los Teques'].map((name, index) => ({
    id: index + 1,
    name,
    status: 'active',
  }))

/**
 * Each entry is a single word, since firstStatus compares it with the single words of a post.
 */
export const seededForbiddenWords = (): ForbiddenWord[] => [
  { id: 1, word: 'pistola', category: 'armas' },
  { id: 2, word: 'municiones', category: 'armas' },
  { id: 3, word: 'réplica', category: 'falsificaciones' },
  { id: 4, word: 'cigarrillos' },
]

/** The id of the store that holds a neighbour's posts, made from the neighbour's own. */
export const garageStoreId = (userId: string) => `garage-${userId}`
/** The neighbour whose garage sale a store is, if it is one. */
export const neighbourOf = ({ users }: World, { id }: Pick<StoredStore, 'id'>) =>
  users.find((user) => garageStoreId(user.id) === id)

/**
 * Whether the platform has hidden a garage sale: it may offer stolen goods, so it sells nothing.
 * Other hidden stores sell to people with their link.
 */
export const isTakenDown = (world: World, store: StoredStore): boolean =>
  Boolean(store.is_hidden && neighbourOf(world, store))

/**
 * Only builds the store. The caller adds it to the world, and sets a location if there is one.
 */
export const garageStore = (userId: string, username: string, name: string): StoredStore => ({
  id: garageStoreId(userId),
  slug: `garage-sale-${username}`,
  name,
  store_type: 'otro',
  subscription_status: 'active',
  categories: [],
  products: [],
})

/**
 * A post without a type is a product.
 */
type Post = [picture: string, name: string, usd: number, description: string, type?: PostType]

const NEIGHBOURS: { who: PersonName; community: number; place: string; posts: Post[] }[] = [
  {
    who: 'valeria',
    community: 1,
    place: 'Chacao',
    posts: [
      ['bicicleta', 'Bicicleta rin 26', 85, 'Cauchos nuevos y frenos recién ajustados.'],
      ['lampara', 'Lámpara de mesa', 12.5, 'De cerámica, con su bombillo. Sin detalles.'],
      [
        'cuatro',
        'Clases de cuatro',
        8,
        'Una hora, para niños y adultos. Presto el cuatro.',
        'service',
      ],
    ],
  },
  {
    who: 'miguel',
    community: 3,
    place: 'La Urbina',
    posts: [
      ['radio', 'Radio de los años 70', 30, 'Suena perfecto en AM y FM. Era de mi abuelo.'],
      ['libros', 'Libros de bachillerato', 15, 'Cinco libros de 4.º año, forrados y sin rayar.'],
      ['ventilador', 'Reparo ventiladores', 6, 'Voy a tu casa. Repuestos aparte.', 'service'],
    ],
  },
]

/**
 * Picture names must differ across all neighbours, because the notes are keyed by this id.
 */
const idOf = ([picture]: Post) => `garaje-${picture}`

function productOf(post: Post): Product {
  const [picture, name, price_usdt, description, product_type = 'product'] = post
  const image_url = `/uploads/garage-${picture}.svg`
  // A service has no pieces to count, and a second-hand thing exists once.
  const stock = product_type === 'service' ? 0 : 1
  return { id: idOf(post), name, description, price_usdt, product_type, stock, image_url }
}

export const seededGarageStores = (): StoredStore[] =>
  NEIGHBOURS.map(({ who, place, posts }) => ({
    ...garageStore(PEOPLE[who].id, who, PEOPLE[who].name),
    location: { label: place },
    products: posts.map(productOf),
  }))

/**
 * Age and views follow from the position in the list and the community number. Valeria's second
 * post is 3 × 1 + 1 = 4 days old and has 4 + 5 + 1 = 10 viewers. The viewer names start again at
 * vecino-0 for each post, so her three posts together have 15 different viewers, those of the last
 * one.
 */
export const seededPostNotes = () =>
  new Map<string, PostNotes>(
    NEIGHBOURS.flatMap(({ community, posts }) =>
      posts.map((post, age) => [
        idOf(post),
        {
          location_id: community,
          moderation_status: 'approved',
          created_at: new Date(Date.now() - (3 * age + community) * 86_400_000).toISOString(),
          viewers: new Set(
            Array.from({ length: 4 + 5 * age + community }, (_, n) => `vecino-${n}`),
          ),
        },
      ]),
    ),
  )
