/*
 * Follows one burger through `onSale` while the goods behind its options run out, to see which
 * options stay, what stock is shown and what the till gets instead. The cases share one larder,
 * and a later step refills its bacon in place, so their order matters.
 */
import { expect, test } from 'vitest'
import { onePressOf } from '@/options/whatIsMissing'
import type { Product, ProductModifier } from '@/store/records'
import { soldOutWord } from '@/store/stock/stock'
import type { StoredStore } from '../server/world.ts'
import { onSale } from './onSale.ts'

test('an option whose linked product is used up isn’t offered, unless one must be chosen', () => {
  // Off the menu, so `onSale` lists the burger alone, yet the larder still finds these goods for
  // its options.
  const hidden = (id: string, stock: number | null): Product => ({
    id,
    name: id,
    is_menu_item: false,
    unit: 'kg',
    stock,
  })
  // An option takes 50 g, or 0.05 kg: the bacon is just too little for one, the cheese is enough
  // for exactly one, and the uncounted sauce doesn't run out.
  const larder = [hidden('tocineta', 0.04), hidden('queso', 0.05), hidden('salsa', null)]
  const option = (
    group_name: string,
    linked_product_id: string,
    more?: Partial<ProductModifier>,
  ): ProductModifier => ({
    id: `${group_name}: ${linked_product_id}`,
    name: linked_product_id,
    group_name,
    linked_product_id,
    linked_product_qty: 50,
    linked_product_unit: 'g',
    ...more,
  })
  const extras = { max_selection: 3 }
  // Both choices of 'Con qué' need bacon, so its last one stays although it can't be made. 'Solo
  // uno' still has cheese, and the paid 'Más' is optional and simply goes.
  const burger: Product = {
    id: 'burger',
    name: 'Hamburguesa',
    price_usdt: 5,
    modifiers: [
      ...['tocineta', 'queso', 'salsa'].map((id) => option('Extras', id, extras)),
      option('Solo uno', 'tocineta'),
      option('Solo uno', 'queso'),
      option('Con qué', 'tocineta', { id: 'poca' }),
      option('Con qué', 'tocineta', { id: 'mucha' }),
      option('Más', 'tocineta', { price_adjustment_usdt: 1 }),
    ],
  }
  const store = { products: [burger, ...larder] } as StoredStore
  expect(onSale(store).map(({ modifiers }) => modifiers?.map(({ id }) => id))).toEqual([
    ['Extras: queso', 'Extras: salsa', 'Solo uno: queso', 'mucha'],
  ])
  expect(onSale(store)[0]?.stock, 'sold out, as one “Con qué” must be chosen').toBe(0)
  expect(onSale(store, { isTill: true })[0]?.stock).toBeUndefined()
  const sold = (product: Partial<Product>) =>
    onSale({ products: [{ ...burger, ...product }, ...larder] } as StoredStore)[0]!
  const costs = { price_adjustment_usdt: 2 }
  const byWeight = { price_usdt: 0, modifiers: [option('Peso', 'tocineta', costs)] }
  expect(soldOutWord(sold(byWeight)), 'its only price is that of the missing option').toBe(
    'Agotado',
  )
  const cut = (name: string) => ({ id: name, name, group_name: 'Corte', price_adjustment_usdt: 1 })
  const haircut = { price_usdt: 0, modifiers: [cut('Dama'), cut('Niño'), ...byWeight.modifiers] }
  expect(soldOutWord(sold(haircut)), 'other options are left').toBeNull()
  const repair = sold({ product_type: 'service', modifiers: [option('Pieza', 'tocineta')] })
  expect(soldOutWord(repair), 'a service whose part is missing').toBe('Agotado')
  // Only the sauce is left and becomes required, so its 2 is added to the burger's 5.
  const either = [option('Con qué', 'tocineta'), option('Con qué', 'salsa', costs)]
  expect(
    onePressOf(sold({ modifiers: either })).priceUsd,
    'only the more expensive option is left',
  ).toBe(7)
  const [bacon, ...others] = larder
  const archived = [{ ...bacon!, stock: 0 }]
  const [tidied] = onSale({ products: [burger, ...others], archived } as StoredStore)
  expect(tidied?.stock, 'a deleted, sold-out product doesn’t count as available').toBe(0)
  // 1 kg at 0.05 kg each makes 20. 'Solo uno' sets no limit, as its options use different goods.
  larder[0]!.stock = 1
  expect(onSale(store)[0]?.stock, 'no more than can be made').toBe(20)

  // A buyer needs only one variant, from either group.
  const counted = { linked_product_unit: 'kg', tracks_stock: true, modifier_stock: 5 }
  // 'Dama' would need 50 kg of cheese and goes. Counted variants form one list across their
  // groups, so 'Caballero' is enough and no stock limit is set.
  const variants = [option('Dama', 'queso', counted), option('Caballero', 'salsa', counted)]
  const [shirt] = onSale({
    products: [{ ...burger, modifiers: variants }, ...larder],
  } as StoredStore)
  expect(shirt).toMatchObject({ modifiers: [{ id: 'Caballero: salsa' }] })
  expect(shirt?.stock).toBeUndefined()
})
