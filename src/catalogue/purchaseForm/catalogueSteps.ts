import { showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { orFoundAsNew } from '@/core/writes/orFoundAsNew'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { productQueries } from '@/store/products/productQueries'
import type { Product, ProductModifier } from '@/store/records'
import { inventoryPath, inventoryQueries } from '@/store/stock/inventoryQueries'
import type { Ingredient, NewIngredient } from '@/store/stock/inventoryRecords'
import { measureOf } from '@/store/stock/stockUnits'
import { generateNumericSku } from '../editor/sku'
import { costOfOneUnit, priceOfNew, type Rate } from './costs'
import { hasQuantityAndCost } from './invoiceBody'
import {
  goodsUnitOf,
  hasNewOptions,
  isWorthCreating,
  type NewModifierGroupDraft,
  type NewOptionDraft,
  type PurchaseInvoiceLine,
  stockUnitOf,
  without,
} from './lines'
import { linkedToProduct, nameOf } from './links'

/** What is needed to add a line's goods to a store's catalogue. */
export interface Catalogue {
  storeId: WireId
  /** New products are put into the store's first category. */
  categoryId: WireId | undefined
  products: readonly Product[]
  rate: Rate
}

export function createIngredientFrom(line: PurchaseInvoiceLine, { storeId, rate }: Catalogue) {
  const name = line.searchTerm.trim()
  const creating = http.post<Ingredient>(`${inventoryPath(storeId)}/ingredient`, {
    name,
    unit: stockUnitOf(line),
    cost_per_unit_usdt: costOfOneUnit(line, rate),
    current_stock: 0,
    min_stock_alert: 0,
  } satisfies NewIngredient)
  return orFoundAsNew(creating, name, inventoryQueries.ingredients(storeId))
}

export async function createProductFrom(
  line: PurchaseInvoiceLine,
  { storeId, categoryId, rate }: Catalogue,
  more?: Partial<Product>,
): Promise<Product> {
  const names = { sku: line.sku.trim() || generateNumericSku(), name: line.searchTerm.trim() }
  const creating = http.post<Product>(apiPath`/api/store/${storeId}/product`, {
    ...names,
    description: line.description.trim(),
    category_id: categoryId,
    price_usdt: priceOfNew(line, rate),
    price_fires: '',
    is_menu_item: true,
    has_modifiers: false,
    accepts_fires: false,
    stock: 0,
    min_stock_alert: 0,
    unit: 'unit',
    ...more,
  })
  const created = await orFoundAsNew(creating, names.name, productQueries.full(storeId))
  // From now on the product is counted in the unit that its price is for.
  return { ...names, ...created, unit: stockUnitOf(line) }
}

const productPath = (storeId: WireId, { id }: Product) =>
  apiPath`/api/store/${storeId}/products/${id}`

/** Updates a product from its line. A failure doesn't stop the purchase. */
async function updateProduct(line: PurchaseInvoiceLine, product: Product, { storeId }: Catalogue) {
  const changes = {
    ...(line.imageUrlDraft && { image_url: line.imageUrlDraft }),
    ...(line.unit && { unit: goodsUnitOf(line) || 'unit' }),
    ...(hasNewOptions(line) && { has_modifiers: true }),
  }
  if (Object.keys(changes).length === 0) return
  await orSentAgain(() => http.patch(productPath(storeId, product), changes)).catch(
    (error: unknown) =>
      showFailure(error, `No se pudo actualizar ${product.name ?? 'un producto'}`),
  )
}

/**
 * Gives lines a SKU before products are made from them. It finds a product whose answer got lost at an earlier
 * try, and joins two lines with the same goods.
 */
export function withSkus(lines: readonly PurchaseInvoiceLine[]): PurchaseInvoiceLine[] {
  const skus = new Map<string, string>()
  return lines.map((line) => {
    const { kind, product, searchTerm, unit } = line
    if (kind === 'ingredient' || product || !searchTerm.trim() || line.sku.trim()) return line
    const goods = `${nameOf(searchTerm)} ${measureOf(unit)?.base}`
    const sku = skus.get(goods) ?? generateNumericSku()
    skus.set(goods, sku)
    return { ...line, sku }
  })
}

async function withNewProduct(line: PurchaseInvoiceLine, catalogue: Catalogue) {
  const name = line.searchTerm.trim()
  if (!name || catalogue.categoryId === undefined) return line
  const namesakes = catalogue.products.filter((one) => nameOf(one.name) === nameOf(name))
  const known = namesakes.find(({ sku }) => sku === line.sku)
  // Another product with that name exists, and the shop would sell both. A button creates it all the same.
  if (!known && namesakes.length > 0) return line
  try {
    const product =
      known ??
      (await createProductFrom(line, catalogue, {
        has_modifiers: hasNewOptions(line),
        unit: stockUnitOf(line),
        image_url: line.imageUrlDraft || null,
      }))
    return product.id ? { ...line, ...linkedToProduct(line, product) } : line
  } catch (error) {
    showFailure(error, 'Error al crear producto desde la factura')
    return line
  }
}

/** Moves a created option from the drafts to the line's bought options. */
function withOption(
  line: PurchaseInvoiceLine,
  product: Product,
  { key, qty, cost, price }: NewOptionDraft,
  created: ProductModifier,
): PurchaseInvoiceLine {
  const others = (line.product?.modifiers ?? []).filter(({ id }) => id !== created.id)
  const rest = (group: NewModifierGroupDraft) => ({
    ...group,
    options: without(group.options, key),
  })
  return {
    ...line,
    product: { ...product, modifiers: [...others, created] },
    selectedModifiers: { ...line.selectedModifiers, [created.id]: { qty, cost, price } },
    newModifiersDraft: line.newModifiersDraft.map(rest).filter(({ options }) => options.length > 0),
  }
}

async function withNewOptions(typed: PurchaseInvoiceLine, product: Product, catalogue: Catalogue) {
  // An option whose answer got lost at an earlier try is in the store's list, but not on the line yet.
  const unclaimed = catalogue.products
    .find(({ id }) => sameId(id, product.id))
    ?.modifiers?.filter(({ id }) => !typed.selectedModifiers[id])
  let line = typed
  try {
    for (const group of typed.newModifiersDraft.filter(({ groupName }) => groupName.trim())) {
      for (const option of group.options.filter(isWorthCreating)) {
        const names = { group_name: group.groupName.trim(), name: option.name.trim() }
        const created =
          unclaimed?.find(
            (one) => one.group_name === names.group_name && one.name === names.name,
          ) ??
          (await http.post<ProductModifier>(
            `${productPath(catalogue.storeId, product)}/modifiers`,
            {
              ...names,
              price_adjustment_usdt: toNumber(option.price),
            },
          ))
        if (created.id) line = withOption(line, product, option, { ...names, ...created })
      }
    }
  } catch (error) {
    showFailure(error, 'Error al crear modificador desde la factura')
  }
  return line
}

/**
 * Creates the products and options that the lines name and the store lacks, one after the other. The returned
 * lines are linked to them, so that another try doesn't create them again.
 */
export async function completeCatalogue(lines: PurchaseInvoiceLine[], catalogue: Catalogue) {
  const completed: PurchaseInvoiceLine[] = []
  for (let line of lines) {
    const products = [...catalogue.products, ...completed.flatMap(({ product }) => product ?? [])]
    if (line.kind === 'product' && hasQuantityAndCost(line, catalogue.rate)) {
      if (line.product) await updateProduct(line, line.product, catalogue)
      else line = await withNewProduct(line, { ...catalogue, products })
      if (line.product) line = await withNewOptions(line, line.product, catalogue)
    }
    completed.push(line)
  }
  return completed
}
