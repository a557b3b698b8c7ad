/*
 * Keeps the store's purchase invoices and serves them over HTTP: listing, entering, reading from a
 * photo, and paying. Entering a purchase checks its items, then raises stock and updates costs and
 * prices on the live product and ingredient objects, and stores the lines with the names they had
 * that day. Payments arrive later by their own route and are checked against a balance that is
 * worked out from items and payments each time. New purchases go to the front of the list, and
 * shopping suggestions rely on that order.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { formatUsd } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type {
  CreatedPurchase,
  NewPurchaseInvoice,
  NewPurchasePayment,
  PurchasedItem,
  PurchaseInvoice,
  PurchaseInvoiceDetail,
  PurchaseInvoiceItem,
  PurchasePayment,
} from '@/store/stock/purchaseRecords'
import { owedOf } from '@/store/stock/purchaseSums'
import { tidyQuantity } from '@/store/stock/stockUnits'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf } from '../server/storeDays.ts'
import { ofStore } from '../server/stores.ts'
import type { StoredStore, World } from '../server/world.ts'
import { leaveOfVariant } from '../store/stock.ts'
import { tellOfLowerPrice } from '../store/tellJointOwners.ts'
import { ingredientIn } from './inventory.ts'
import { managedStore, productIn } from './products.ts'
import { cannedReading, seedPurchases } from './purchaseSeed.ts'
import { supplierIn } from './suppliers.ts'

export interface StoredPurchase {
  id: string
  store_id: WireId
  supplier_id: WireId | null
  invoice_number: string | null
  invoice_date: string | null
  created_at: string
  notes?: string | null
  invoice_image_url?: string | null
  items: PurchasedItem[]
  payments: PurchasePayment[]
}

export interface PurchasesState {
  /** Newest first. */
  purchases: StoredPurchase[]
}

/**
 * Declaration merging adds this state to the shared World type, so `world.purchases` is typed
 * wherever the world is used.
 */
declare module '../server/world.ts' {
  interface World extends PurchasesState {}
}

export const purchasesState = (): PurchasesState => ({ purchases: seedPurchases() })

export const purchasesOf = (world: World, storeId: WireId) => ofStore(world.purchases, storeId)

/**
 * Rounding once, after adding, removes the floating-point residue that would otherwise show up as
 * a tiny debt.
 */
const sum = (amounts: unknown[]) =>
  cents(amounts.reduce<number>((all, one) => all + toNumber(one), 0))

/** A purchase's total, payments and debt. Always calculated, so that they can't contradict its items. */
export function balanceOf({ items, payments }: StoredPurchase) {
  const total = sum(items.map((item) => item.total_cost_usdt))
  const paid = sum(payments.map((payment) => payment.amount_usdt))
  // The debt comes from `owedOf` and not from a plain subtraction, because a small rounding
  // difference counts as nothing owed.
  return { total, paid, outstanding: owedOf(total, paid) }
}

export function headOf(world: World, purchase: StoredPurchase) {
  const { id, supplier_id, invoice_number, invoice_date, created_at } = purchase
  // A purchase without a known supplier gets a null name here, where `supplierIn` would refuse the
  // whole request.
  const supplier_name = world.suppliers.find((one) => sameId(one.id, supplier_id))?.name ?? null
  const total_cost_usdt = balanceOf(purchase).total
  return { id, supplier_name, invoice_number, invoice_date, created_at, total_cost_usdt }
}

/** The product, option or ingredient that an item names, or a refusal. */
function goodsOf(world: World, store: StoredStore, item: PurchaseInvoiceItem) {
  if (!positive(item.quantity) || !positive(item.total_cost_usdt)) {
    return refuse(400, 'Cada ítem necesita cantidad y costo')
  }
  // Only an explicit null marks an ingredient line; any other value is looked up as a product.
  if (item.product_id === null) {
    return { item, ingredient: ingredientIn(world, store.id, item.ingredient_id) }
  }
  const product = productIn(store, item.product_id)
  const option = product.modifiers?.find(({ id }) => sameId(id, item.modifier_id))
  // A line without a modifier id is for the plain product and goes on with no option. An id that
  // matches no option is refused, so its units can't end up on the product alone.
  if (item.modifier_id && !option) return refuse(404, 'Modificador no encontrado')
  return { item, product, option }
}

/** Adds the goods to the stock, with their new cost and sale price. */
function receive(goods: ReturnType<typeof goodsOf>, rate: number | null): PurchasedItem {
  const { item, ingredient, product, option } = goods
  // Stock and quantity may arrive as text, so both become numbers first; otherwise `+` would join
  // "5" and "3" into "53".
  const raised = (stock: unknown) => tidyQuantity(toNumber(stock) + toNumber(item.quantity))
  if (ingredient) {
    ingredient.current_stock = raised(ingredient.current_stock)
    // Cost and rate are replaced, not averaged with those of earlier purchases.
    ingredient.cost_per_unit_usdt = item.unit_cost_usdt
    ingredient.purchase_rate_usdt = rate
  } else {
    // A sale of an option lowers both its own stock and the product's, so both are raised.
    product.stock = raised(product.stock)
    if (option?.tracks_stock) leaveOfVariant(product, option, raised(option.modifier_stock))
    // A missing, zero or negative sale price keeps the current one. The option's adjustment below
    // is different: zero and negative values are valid there, so only null or undefined keeps the
    // old one.
    product.price_usdt = positive(item.sale_price_usdt) ?? product.price_usdt
    if (option)
      option.price_adjustment_usdt = item.price_adjustment_usdt ?? option.price_adjustment_usdt
  }
  // The names are copied into the line, so the invoice still shows what was bought after a product
  // is renamed. The new id comes after the spread so that it replaces one sent in the item.
  return {
    ...item,
    id: randomUUID(),
    product_name: product?.name,
    modifier_name: option?.name,
    ingredient_name: ingredient?.name,
    ingredient_unit: ingredient?.unit,
  }
}

function paymentOf(payment: NewPurchasePayment): PurchasePayment {
  const amount = positive(payment.amount_original) ?? refuse(400, 'Monto inválido')
  // Any currency but Bs counts as dollars at rate 1, whatever rate was sent. In Bs, 3958.365 at
  // 245.1 gives 16.15 dollars.
  const rate = payment.currency === 'bs' ? positive(payment.exchange_rate) : 1
  if (!rate) return refuse(400, 'Tasa inválida')
  return {
    ...payment,
    id: randomUUID(),
    amount_original: amount,
    amount_usdt: cents(amount / rate),
    exchange_rate: rate,
    paid_at: payment.paid_at ?? new Date().toISOString(),
  }
}

/**
 * The largest difference that still counts as paid: the purchase form allows two cents, and each
 * payment in Bs is rounded.
 */
const ROUNDING_USD = 0.05

const PATH = '/store/:id/inventory/purchases'

export const purchases: Family = {
  state: purchasesState,
  routes(router, backend) {
    const { world } = backend
    // Searching only the purchases of the store in the path means that another store's invoice id
    // gets a 404. The staff check comes first, so outsiders don't learn which ids exist.
    const askedPurchase = (req: Request<{ id: string; invoiceId: string }>) => {
      backend.staffOf(req, req.params.id)
      return (
        purchasesOf(world, req.params.id).find(({ id }) => id === req.params.invoiceId) ??
        refuse(404, 'Factura de compra no encontrada')
      )
    }

    router.get(PATH, (req, res) => {
      backend.staffOf(req, req.params.id)
      const rows = purchasesOf(world, req.params.id).map((purchase) => ({
        ...headOf(world, purchase),
        amount_paid_usdt: balanceOf(purchase).paid,
      }))
      res.json(rows satisfies PurchaseInvoice[])
    })

    router.post(PATH, (req, res) => {
      const store = managedStore(backend, req, req.params.id)
      const body = req.body as NewPurchaseInvoice
      const { supplier_id, invoice_number, invoice_date, notes, invoice_image_url, items } = body
      if (!items?.length) return refuse(400, 'La compra no tiene ítems')
      // Called only for its refusal when the store has no such supplier; the result isn't needed.
      if (supplier_id) supplierIn(world, store.id, supplier_id)
      // All items are checked first, so that a refusal changes no stock.
      const goods = items.map((item) => goodsOf(world, store, item))
      // The supplier may have been paid at another rate than today's.
      const inBolivars = body.payments_draft?.find(({ currency }) => currency === 'bs')
      // The drafted payments serve only to find this rate; they aren't recorded here. Without a Bs
      // draft or a known official rate it stays null, and ingredients then store a null rate.
      const rate = positive(inBolivars?.exchange_rate) ?? positive(world.fiat.bcvRate?.rate)
      const id = randomUUID()
      // A set, because two lines may name options of the same product, which should be compared
      // and reported once. Ingredient lines have no product and drop out.
      const bought = new Set(goods.flatMap(({ product }) => product ?? []))
      // Copies are taken before `receive` changes the products in place. References would show the
      // new price on both sides, and no drop could be noticed.
      const before = [...bought].map((product) => ({ ...product }))
      // `receive` runs while this object is being built, so the stock rises at the same moment as
      // the purchase is stored. Adding at the front keeps the list newest first.
      world.purchases.unshift({
        id,
        store_id: store.id,
        supplier_id,
        invoice_number,
        invoice_date,
        notes,
        invoice_image_url,
        created_at: new Date().toISOString(),
        items: goods.map((one) => receive(one, rate)),
        payments: [],
      })
      res.json({ invoice: { id }, payments: [] } satisfies CreatedPurchase)
      const buyer = backend.userOf(req)
      for (const one of before) {
        tellOfLowerPrice(backend, store, one, productIn(store, one.id), buyer)
      }
    })

    // Both endpoints give the same reading. The cast keeps the path's literal type, from which the
    // type of `req.params.id` is derived.
    for (const reading of ['ocr-preview', 'ocr-extract']) {
      router.post(`${PATH}/${reading}` as typeof PATH, (req, res) => {
        managedStore(backend, req, req.params.id)
        if (!req.body.invoice_image_url) return refuse(400, 'Falta la imagen de la factura')
        res.json(cannedReading())
      })
    }

    router.get(`${PATH}/:invoiceId`, (req, res) => {
      const purchase = askedPurchase(req)
      const { notes, invoice_image_url, items } = purchase
      const { paid: paid_usdt, outstanding: outstanding_usdt } = balanceOf(purchase)
      const invoice = { ...headOf(world, purchase), notes, invoice_image_url }
      res.json({
        invoice: { ...invoice, paid_usdt, outstanding_usdt },
        items,
      } satisfies PurchaseInvoiceDetail)
    })

    router.get(`${PATH}/:invoiceId/payments`, (req, res) => {
      res.json({ payments: askedPurchase(req).payments })
    })

    router.post(`${PATH}/:invoiceId/payments`, (req, res) => {
      managedStore(backend, req, req.params.id)
      const purchase = askedPurchase(req)
      const body = req.body as NewPurchasePayment | { payments: NewPurchasePayment[] }
      // Every payment is validated before the first is stored, so one bad amount in a list rejects
      // the whole list.
      const payments = ('payments' in body ? body.payments : [body]).map(paymentOf)
      const { outstanding } = balanceOf(purchase)
      // This comes before the amount check, so that a settled invoice answers 409 and not a
      // message that 0 is owed.
      if (outstanding === 0) return refuse(409, 'Esta factura ya está pagada')
      const paid = sum(payments.map(({ amount_usdt }) => amount_usdt))
      // The limit applies to the sum of the list, not to each payment. With 71 owed, 71.04 passes
      // and 72 is refused.
      if (paid > outstanding + ROUNDING_USD) {
        return refuse(400, `De esta factura solo se deben ${formatUsd(outstanding)}`)
      }
      // A purchase that is entered later, together with its whole payment, was paid on the
      // invoice's day, and was never a debt.
      const { invoice_date } = purchase
      const isPaidAtOnce = 'payments' in body && paid >= outstanding - ROUNDING_USD
      // The days are compared as text, so both need the same year-first form. An invoice dated
      // today keeps the payment times it has.
      if (isPaidAtOnce && invoice_date && invoice_date < storeDayOf(Date.now())) {
        for (const payment of payments) payment.paid_at = invoice_date
      }
      // Nothing before this line changes the purchase, so a refusal leaves its payments as they
      // were.
      purchase.payments.push(...payments)
      res.json({ payments })
    })
  },
}
