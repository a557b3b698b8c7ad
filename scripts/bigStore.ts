import type { StoredStore } from '../backend/server/world.ts'

const CATEGORIES = 40
const PRODUCTS = 2000
const THINGS = ['Arroz', 'Café', 'Harina', 'Jabón', 'Cuaderno', 'Aceite', 'Galletas', 'Champú']
const KINDS = ['blanco', 'tradicional', 'familiar', 'sin azúcar', 'de la casa', 'importado']
const PICTURES = ['cachito', 'cafe', 'queso', 'crema', 'malta', 'franela', 'golfeado', 'parchita']

/** Further stores. Each has its own cover, as far as the browser can tell. */
export const manyStores = (models: StoredStore[], count: number): StoredStore[] =>
  Array.from({ length: count }, (_, index) => {
    const model = models[index % models.length]!
    return {
      ...model,
      id: `store-${index + 1}`,
      slug: `tienda-${index + 1}`,
      name: `Tienda ${index + 1}`,
      is_hidden: false,
      cover_thumb_url: `${model.cover_thumb_url ?? model.cover_url}?${index}`,
      products: [],
    }
  })

/** A store with more products than anybody scrolls through, to measure its page. */
export const bigStore = (model: StoredStore): StoredStore => ({
  ...model,
  id: '00000000-0000-4000-8000-000000000900',
  slug: 'mil-cosas',
  name: 'Mil Cosas',
  categories: Array.from({ length: CATEGORIES }, (_, index) => ({
    id: `category-${index}`,
    name: `Pasillo ${index + 1}`,
  })),
  products: Array.from({ length: PRODUCTS }, (_, index) => ({
    id: `product-${index}`,
    name: `${THINGS[index % THINGS.length]} ${KINDS[index % KINDS.length]} ${index + 1}`,
    description:
      index % 3 > 0 ? 'Presentación económica para toda la familia, recién llegada.' : null,
    category_id: `category-${index % CATEGORIES}`,
    price_usdt: 1 + (index % 90) / 4,
    stock: 1 + (index % 50),
    accepts_fires: true,
    // Each product has its own picture, as far as the browser can tell.
    image_url: `/uploads/${PICTURES[index % PICTURES.length]}.webp?${index}`,
    updated_at: model.updated_at,
    modifiers: [],
  })),
})
