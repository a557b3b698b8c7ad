/*
 * Holds the demo stores and the rules of the practice purchase, as plain data and functions
 * without state. A store becomes an order through orderFrom, and totalsOf works out its cost. An
 * option's price is part of its text, so totalsOf and optionLabel both read it with the same
 * pattern.
 */
import { formatAmount } from '@/core/format'

export interface DemoProduct {
  id: string
  name: string
  description: string
  /** In dollars, like all prices here. */
  price: number
  /**
   * An emoji, not the address of a picture.
   */
  image: string
  /** "Papas +1.00" costs a dollar more; an option without a price costs nothing. */
  modifiers: string[]
}

export interface DemoStore {
  id: string
  name: string
  category: string
  eta: string
  deliveryFee: number
  /** The gradient of the store's card. */
  accent: string
  products: DemoProduct[]
}

/**
 * The order matters: the practice starts with the first store, and orderFrom takes the first
 * product and its first option. Each store therefore needs at least one product.
 */
export const TUTORIAL_DEMO_STORES: DemoStore[] = [
  {
    id: 'quindara',
    name: 'Quindara',
    category: 'Comida rápida',
    eta: '25-35 min',
    deliveryFee: 1.5,
    accent: 'from-fire/30',
    products: [
      {
        id: 'hamburguesa-clasica',
        name: 'Hamburguesa clásica',
        description: 'Carne a la parrilla, queso, tomate y salsa de la casa.',
        price: 5.5,
        image: '🍔',
        modifiers: ['Papas +1.00', 'Queso extra +0.75', 'Tocineta +1.25'],
      },
      {
        id: 'combo-pizza',
        name: 'Combo pizza familiar',
        description: 'Pizza de ocho porciones con un refresco de litro y medio.',
        price: 12,
        image: '🍕',
        modifiers: ['Borde de queso +2.00', 'Maíz +0.50'],
      },
    ],
  },
  {
    id: 'abasto-la-ceiba',
    name: 'Abasto La Ceiba',
    category: 'Abastos y víveres',
    eta: '40-55 min',
    deliveryFee: 2,
    accent: 'from-good/30',
    products: [
      {
        id: 'cesta-basica',
        name: 'Cesta básica',
        description: 'Harina, arroz, pasta, café y aceite para la semana.',
        price: 14.9,
        image: '🧺',
        modifiers: ['Café molido', 'Aceite de maíz +1.50'],
      },
    ],
  },
]

export const TUTORIAL_PAYMENT_OPTIONS = [
  { id: 'fires', label: 'Fires', icon: '🔥', note: 'Pago rápido dentro de TarvoQOR' },
  { id: 'bs', label: 'Bolívares', icon: '💸', note: 'Transferencia o pago móvil' },
  { id: 'usdt', label: 'USDT', icon: '₮', note: 'Ideal para pagos en dólares digitales' },
]

/** The practice's cart, and where it is delivered. */
export interface DemoOrder {
  store: DemoStore
  product: DemoProduct
  /**
   * The whole text of the chosen modifier, price included, since totalsOf reads the price from it.
   * It is "Sin cambios" when the product has no modifiers.
   */
  option: string
  quantity: number
  address: string
  reference: string
  payment: (typeof TUTORIAL_PAYMENT_OPTIONS)[number]
}

/** A new order: one piece of the store's first product, with its first option. */
export function orderFrom(store: DemoStore): DemoOrder {
  const product = store.products[0]!
  return {
    store,
    product,
    option: product.modifiers[0] ?? 'Sin cambios',
    quantity: 1,
    address: 'Residencias TarvoQOR, Torre 2, apto 5B',
    reference: 'Portón azul, llamar al llegar',
    payment: TUTORIAL_PAYMENT_OPTIONS[0]!,
  }
}

/**
 * Looks for the text in the store's name, its category and its products' names, but not in
 * descriptions. Case and outer spaces don't matter, accents do: "víveres" finds the grocery,
 * "viveres" finds nothing. A blank search matches every store.
 */
export function findStores(search: string): DemoStore[] {
  const text = search.trim().toLowerCase()
  return TUTORIAL_DEMO_STORES.filter(({ name, category, products }) =>
    [name, category, ...products.map((product) => product.name)].some((candidate) =>
      candidate.toLowerCase().includes(text),
    ),
  )
}

/**
 * Captures the number without its plus, with a point for decimals: "0.75" from "Queso extra
 * +0.75".
 */
const PRICE = /\+(\d+(?:\.\d+)?)/

/** An option as it is shown: "Papas +1,00". */
export const optionLabel = (option: string): string =>
  option.replace(PRICE, (_, price: string) => `+${formatAmount(price)}`)

/**
 * The option is paid for each piece, the delivery once per order. Three family pizzas with a
 * cheese crust make (12 + 2) × 3 = 42, and 43.50 with the delivery. An option without a price adds
 * zero.
 */
export function totalsOf({ store, product, option, quantity }: DemoOrder) {
  const subtotal = (product.price + Number(PRICE.exec(option)?.[1] ?? 0)) * quantity
  return { subtotal, total: subtotal + store.deliveryFee }
}
