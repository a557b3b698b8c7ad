/*
 * Keeps each store's tax settings and works out its sales and purchases books anew on each
 * request. A request passes through `booksOf`, which gives the store whose records are used, and
 * then reads or writes the shared `world`. The sales book takes its VAT rate from the settings
 * that the PUT route stores, so a changed rate also changes the tax shown for days gone by.
 */
import { sameId } from '@/core/wire'
import { isSale } from '@/store/orders/orderStatus'
import type {
  SeniatPurchasesBookLine,
  SeniatSalesBookLine,
  TaxSettings,
} from '@/store_finance/bookRecords'
import { balanceOf, purchasesOf } from '../catalogue/purchases.ts'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf } from '../server/storeDays.ts'
import { calledBy, ordersOf } from '../store/sales.ts'
import { BOOKS, booksOf, type Days, isWithin } from './books.ts'

/** A store's tax settings, and its sales and purchases books for the tax authority. */
export const taxes: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get(`${BOOKS}/tax-settings`, (req, res) => {
      // A store without settings gets a 404 here, while its sales book still works, at a default
      // rate.
      res.json(world.taxSettings[booksOf(backend, req)] ?? refuse(404, 'Sin configuración fiscal'))
    })

    router.put(`${BOOKS}/tax-settings`, (req, res) => {
      const storeId = booksOf(backend, req)
      const settings = req.body as TaxSettings
      const { iva_rate_percent, islr_rate_percent, retention_iva_rate_percent } = settings
      const rates = [iva_rate_percent, islr_rate_percent, retention_iva_rate_percent]
      // Both ends are allowed. A rate left out of the body is `undefined`, fails the comparison
      // and is refused.
      if (!rates.every((rate) => rate >= 0 && rate <= 100)) {
        return refuse(400, 'Los porcentajes van de 0 a 100')
      }
      // The body replaces the former settings whole, so a field that is left out is lost.
      world.taxSettings[storeId] = settings
      res.json(settings)
    })

    router.get(`${BOOKS}/reports/seniat-sales-book`, (req, res) => {
      const storeId = booksOf(backend, req)
      const settings = world.taxSettings[storeId]
      // An exemption outranks the stored rate, and 16 applies only if there is none. At 16, a
      // total of 116 holds 116 × 16 / 116 = 16 of tax.
      const iva = settings?.is_iva_exempt ? 0 : (settings?.iva_rate_percent ?? 16)
      const sales = ordersOf(world, storeId, req.query as Days).filter(isSale)
      const lines = sales
        .toReversed()
        .map(({ invoice_number, created_at, invoice, total_usdt }): SeniatSalesBookLine => ({
          invoice_number,
          fecha: storeDayOf(created_at),
          cliente: calledBy({ invoice }),
          total_usdt,
          // Prices include VAT.
          tax_usdt: cents((total_usdt * iva) / (100 + iva)),
        }))
      res.json({ lines })
    })

    router.get(`${BOOKS}/reports/seniat-purchases-book`, (req, res) => {
      const lines = purchasesOf(world, booksOf(backend, req))
        .map((purchase) => {
          // Without a matching supplier the purchase keeps its line, with no name or tax ID.
          const supplier = world.suppliers.find(({ id }) => sameId(id, purchase.supplier_id))
          return {
            invoice_number: purchase.invoice_number,
            fecha: purchase.invoice_date ?? storeDayOf(purchase.created_at),
            proveedor: supplier?.name,
            total_cost_usdt: balanceOf(purchase).total,
            rif_proveedor: supplier?.tax_id,
          } satisfies SeniatPurchasesBookLine
        })
        .filter(({ fecha }) => isWithin(fecha, req.query as Days))
        .toSorted((a, b) => a.fecha.localeCompare(b.fecha))
      res.json({ lines })
    })
  },
}
