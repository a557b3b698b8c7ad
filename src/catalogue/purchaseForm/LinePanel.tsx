/*
 * Edits the less common details of one invoice line, and creates the product or ingredient it
 * names when none is linked yet. Plain fields patch the line at once through form.updateItem.
 * Creating a record and uploading a picture go to the server first, and their result is put on the
 * line only on success; both are handed to form.finishFirst. The estimated selling price is worked
 * out anew on each render and isn't stored.
 */
import { BYTES_PER_MB, MAX_IMAGE_MB } from '@/core/files/imageFiles'
import { formatUsd } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { http } from '@/core/net/http'
import { positive, toNumber } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { useWrite } from '@/core/writes/useWrite'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import { Photo } from '@/ui/Photo'
import { NewCategoryModal } from '../categories/NewCategoryModal'
import { readsOfProducts } from '../productWrites'
import { createIngredientFrom, createProductFrom } from './catalogueSteps'
import { costOfOneUnit } from './costs'
import { ImageButton } from './ImageButton'
import { LineModifiers } from './LineModifiers'
import { quantityOf } from './lines'
import { knownIngredient, linkedToIngredient, linkedToProduct } from './links'
import type { LineProps } from './usePurchaseInvoiceForm'

/**
 * The const assertion keeps the values as the literals 'fixed' and 'markup', so the select can
 * hand its value to priceMode without a cast.
 */
const PRICE_MODES = [
  { value: 'fixed', label: 'Precio fijo' },
  { value: 'markup', label: 'Margen %' },
] as const

/** The details that only some lines need: description and SKU, selling price, picture, options. */
export function LinePanel({ form, line }: LineProps) {
  return (
    <div className="grid items-start gap-4 border-line @max-4xl:border-t @max-4xl:pt-3 @3xl:grid-cols-2 @4xl:grid-cols-[1fr_1fr_2fr] @4xl:rounded-card @4xl:border @4xl:p-4">
      <div className="grid gap-3">
        <TextField
          label="Descripción"
          value={line.description}
          onChange={(description) => form.updateItem(line.key, { description })}
        />
        <TextField
          label="SKU"
          placeholder="---"
          autoComplete="off"
          value={line.sku}
          onChange={(sku) => form.updateItem(line.key, { sku })}
        />
        {line.kind === 'product' && !line.product && <CreateProduct {...{ form, line }} />}
        {line.kind === 'ingredient' && !line.ingredient && <CreateIngredient {...{ form, line }} />}
      </div>
      <div className="grid gap-3">
        <SalePrice {...{ form, line }} />
        <LineImage {...{ form, line }} />
      </div>
      <LineModifiers {...{ form, line }} />
    </div>
  )
}

/**
 * Offered by the panel only while a product line has no product. A press checks the name first and
 * the category second, and sends only if both are there. The new product is then linked to the
 * line, which takes this button away.
 */
function CreateProduct({ form, line }: LineProps) {
  const create = useWrite({
    send: () => createProductFrom(line, form.catalogue),
    refreshes: readsOfProducts(form.store),
    success: 'Producto creado desde la factura',
    failure: 'Error al crear producto',
    // The line is passed along with the product, so the link is built from both.
    onSuccess: (product) => form.updateItem(line.key, linkedToProduct(line, product)),
  })
  const dialogs = useDialogPile<{ newCategory: void }>()
  const press = () => {
    // A name of nothing but spaces counts as missing.
    if (!line.searchTerm.trim()) toast.error('Escribe un nombre para el producto')
    else if (form.catalogue.categoryId === undefined) {
      // Nothing is sent in this case. Saving the category doesn't resume the creation either, so
      // the button has to be pressed again.
      toast.error('Configura al menos una categoría antes de crear productos')
      // A dialog over the form, as leaving it would lose the typed invoice.
      dialogs.open('newCategory')
    } else form.finishFirst(create.run())
  }
  return (
    <>
      <Button look="quiet" isBusy={create.isRunning} onClick={press}>
        + Crear producto
      </Button>
      <PiledDialog of={dialogs} name="newCategory">
        {(control) => <NewCategoryModal {...control} store={form.store} />}
      </PiledDialog>
    </>
  )
}

/**
 * Unlike a product, an ingredient is first looked up by the line's data, and a match is linked
 * without any request. The button shows as busy while the ingredients load, because a lookup in a
 * list that isn't there yet finds no match and would lead to a duplicate.
 */
function CreateIngredient({ form, line }: LineProps) {
  const { ingredients } = form.reads
  const create = useWrite({
    send: () => createIngredientFrom(line, form.catalogue),
    refreshes: [inventoryQueries.ingredients(form.store.id).queryKey],
    success: 'Ingrediente creado desde la factura',
    failure: 'Error al crear ingrediente',
    // The line keeps its unit, so that two packages of twelve don't become two pieces.
    onSuccess: (ingredient) => form.updateItem(line.key, linkedToIngredient(ingredient)),
  })
  const press = () => {
    // An ingredient of that name is used instead: a second one would get the stock, but no recipe uses it.
    const known = knownIngredient(line, ingredients.data ?? [])
    // The name is checked before the match is used, so a line without a name is neither linked nor
    // sent.
    if (!line.searchTerm.trim()) toast.error('Escribe un nombre para el ingrediente')
    else if (known) form.updateItem(line.key, known)
    else form.finishFirst(create.run())
  }
  return (
    <Button look="quiet" isBusy={create.isRunning || ingredients.isLoading} onClick={press}>
      + Crear ingrediente
    </Button>
  )
}

/**
 * Both ways of pricing stay on the line: each edits its own field, and switching patches only
 * priceMode. Going from a margin to a fixed price therefore doesn't carry the estimate over, and
 * the hint asks the user to type it.
 */
function SalePrice({ form, line }: LineProps) {
  // Also serves as a condition: without a current price the placeholder falls back to the field's
  // name, and the note below is left out.
  const current = positive(line.product?.price_usdt)
  // The rate is passed along because an invoice can be in bolívares, while the estimate is shown
  // in dollars.
  const cost = costOfOneUnit(line, form.rate)
  // The margin is added on top of the cost, not taken as a share of the selling price: a cost of
  // 10 with 25 % gives 10 × 1.25 = 12.50. It is shown only if cost and quantity are both above
  // zero.
  const estimate = cost * (1 + toNumber(line.markupPercent) / 100)
  return (
    <>
      <SelectField
        label="Precio de venta"
        options={PRICE_MODES}
        value={line.priceMode}
        onChange={(priceMode) => form.updateItem(line.key, { priceMode })}
      />
      {line.priceMode === 'fixed' ? (
        <MoneyField
          isCompact
          label="Precio venta USD"
          placeholder={current ? `Actual: ${formatUsd(current)}` : 'Precio venta USD'}
          value={line.salePriceUSD}
          onChange={(salePriceUSD) => form.updateItem(line.key, { salePriceUSD })}
        />
      ) : (
        <MoneyField
          isCompact
          label="% margen"
          sign="%"
          hint={
            cost > 0 &&
            quantityOf(line) > 0 &&
            `Precio estimado: ${formatUsd(estimate)}. Escríbelo en «Precio fijo».`
          }
          value={line.markupPercent}
          onChange={(markupPercent) => form.updateItem(line.key, { markupPercent })}
        />
      )}
      {current && <p className="text-note text-soft">Precio venta actual: {formatUsd(current)}</p>}
    </>
  )
}

/**
 * The file is uploaded as soon as it is picked, but the product isn't changed by that. The line
 * only keeps the returned address in imageUrlDraft, and removing the picture clears that draft
 * without a request.
 */
function LineImage({ form, line }: LineProps) {
  const upload = useWrite({
    send: (image: File) => http.upload<{ url: string }>('/api/upload', { image }),
    refreshes: { nothingBecause: 'the product gets its picture with the invoice' },
    success: 'Imagen lista para guardar',
    failure: 'Error al subir la imagen',
    onSuccess: ({ url }) => form.updateItem(line.key, { imageUrlDraft: url }),
  })
  const pick = (file: File) => {
    // The size is in bytes, so the limit is converted first. A file of exactly the limit is
    // accepted; a larger one is turned down before any upload.
    if (file.size <= MAX_IMAGE_MB * BYTES_PER_MB) form.finishFirst(upload.run(file))
    else window.alert(`Imagen muy grande (máx ${MAX_IMAGE_MB}MB)`)
  }
  // A picture picked for this line goes before the product's own, which shows again once the draft
  // is cleared.
  const picture = line.imageUrlDraft || line.product?.image_url
  // Depends on the draft alone, so a product that already has a picture still offers "Agregar
  // imagen".
  const action = line.imageUrlDraft ? 'Cambiar' : 'Agregar imagen'
  return (
    <div className="flex flex-wrap items-center gap-2">
      <Photo sources={[mediaUrl(picture)]} className="size-11 rounded-lg empty:hidden" />
      <ImageButton isBusy={upload.isRunning} onPick={pick}>
        {upload.isRunning ? 'Subiendo...' : action}
      </ImageButton>
      {line.imageUrlDraft && (
        <Button
          look="plain"
          size="small"
          onClick={() => form.updateItem(line.key, { imageUrlDraft: '' })}
        >
          Quitar
        </Button>
      )}
    </div>
  )
}
