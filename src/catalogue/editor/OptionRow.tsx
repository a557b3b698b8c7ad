/*
 * Draws one option of a group: its name, its prices, its own stock if the group is counted, and
 * the product it uses up, if any. The option comes in as a prop and each edit sends a whole new
 * one to onChange. Typing in the name can open the colour picker or a list of products, and
 * choosing a product links it, which brings up a second line for quantity and unit. That line also
 * warns when the unit sold doesn't suit the way the product's stock is counted.
 */
import { Link2, X } from 'lucide-react'
import { useState } from 'react'
import { formatCount } from '@/core/format'
import { positive, toAmountText } from '@/core/numbers'
import { searchIn } from '@/core/search'
import { decimalOf } from '@/core/typedNumbers'
import { sameId } from '@/core/wire'
import { parseColorTag } from '@/store/products/colorNames'
import type { Product } from '@/store/records'
import { amountOfProduct, countedIn, measureOf } from '@/store/stock/stockUnits'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { SuggestField } from '@/ui/fields/SuggestField'
import { IconButton } from '@/ui/IconButton'
import { quantityIn } from '../inventory/quantities'
import { linkedTo, mentionIn, type ModifierOption, quantityOf, withAmount } from './modifierGroups'

export interface OptionContext {
  /** The products that an option can be linked to. */
  linkable: Product[]
  /**
   * Bolívares for one dollar. Null or 0 disables the bolívar field, which keeps the division by it
   * from being reached.
   */
  vesPerUsdt: number | null
}

/**
 * onChange takes the complete option, not a part, so a caller spreads the current one and changes
 * its fields in a single call.
 */
interface OptionProps {
  option: ModifierOption
  onChange: (option: ModifierOption) => void
}

/**
 * The keys are the values stored in the option and the texts are what the list shows, in this
 * order.
 */
const UNITS = Object.entries({ unit: 'unid', ml: 'ml', l: 'lt', g: 'gr', kg: 'kg' }).map(
  ([value, label]) => ({ value, label }),
)
/**
 * Used for both the column titles and the fields' own labels, so the two layouts can't drift
 * apart.
 */
const TITLES = {
  stock: 'Stock Disp.',
  usd: 'Precio +USD',
  bs: 'Precio +Bs',
  fires: 'Precio +Fuego',
}
/**
 * Applied after filtering, so these are the first matches in the order of linkable, not the
 * closest ones.
 */
const MOST_MATCHES = 8

/** On a phone each field shows its label; in a table the column titles do. */
const CELL =
  'min-w-0 flex-1 max-md:[&_label]:text-[0.6875rem] max-md:[&_label]:whitespace-nowrap max-md:[&_label]:tracking-tight md:w-28 md:flex-none md:[&_label]:sr-only'
/** Four fields stand in a row, which leaves little room for digits on a phone. */
const AMOUNT_CELL = `${CELL} max-md:[&_input]:-mx-2 max-md:[&_input]:text-[1rem] max-md:[&_input]:tracking-tight`
/**
 * Spread first in each amount field, so that a prop written after it wins, as the stock field does
 * with its placeholder and class.
 */
const AMOUNT = { isCompact: true, sign: null, placeholder: '+0,00', className: AMOUNT_CELL }

const matching = searchIn<Product>(({ name, sku }) => [name, sku])

/**
 * Hidden from screen readers because the fields keep their labels there. The column width has to
 * match that of CELL, or the titles no longer stand above their fields.
 */
export const OptionTitles = ({ tracksStock }: { tracksStock: boolean }) => (
  <div
    aria-hidden
    className="flex justify-end gap-2 pr-13 text-note font-medium text-soft *:w-28 max-md:hidden"
  >
    {tracksStock && <span>{TITLES.stock}</span>}
    <span>{TITLES.usd}</span>
    <span>{TITLES.bs}</span>
    <span>{TITLES.fires}</span>
  </div>
)

/**
 * The rest object gathers option and onChange, which are then handed on together to the name and
 * to the linked product.
 */
export function OptionRow({
  tracksStock,
  linkable,
  vesPerUsdt,
  error,
  onRemove,
  onPickColour,
  ...editing
}: OptionProps &
  OptionContext & {
    tracksStock: boolean
    /** The error of its name. */
    error?: string | null
    onRemove: () => void
    onPickColour: () => void
  }) {
  const { option, onChange } = editing
  // Only the dollar price is stored, and the bolívar field is worked out from it. At a rate of 40,
  // a price of 2 shows as 80, and typing 100 stores "2.5". An emptied field stores an empty text
  // rather than 0.
  const dollars = option.priceAdjustmentUsdt
  // Shared by the dollar and bolívar fields, so typing in either one marks the price as typed.
  const setDollars = (priceAdjustmentUsdt: string) =>
    onChange({ ...option, priceAdjustmentUsdt, isPriceTyped: true })
  // The remove button appears twice because its place differs between phone and table, and a class
  // hides one of them. A linked id without a match is called deleted only when linkable has
  // products; an empty list may just not have been read yet.
  return (
    <div
      role="group"
      aria-label={option.name || 'Elemento nuevo'}
      className="flex flex-wrap items-center gap-2 max-md:border-t max-md:border-line max-md:py-2"
    >
      <Name {...editing} {...{ linkable, error, onPickColour }} />
      <IconButton
        isPlain
        label="Quitar elemento"
        icon={<X />}
        className="md:hidden"
        onClick={onRemove}
      />
      <div className="flex gap-2 max-md:basis-full">
        {tracksStock && (
          <MoneyField
            {...AMOUNT}
            label={TITLES.stock}
            title="Stock disponible para esta variante"
            placeholder="0"
            decimals={0}
            className={`${AMOUNT_CELL} max-md:max-w-16`}
            value={option.modifier_stock}
            onChange={(modifier_stock) => onChange({ ...option, modifier_stock })}
          />
        )}
        <MoneyField
          {...AMOUNT}
          label={TITLES.usd}
          value={dollars && toAmountText(dollars)}
          onChange={setDollars}
        />
        <MoneyField
          {...AMOUNT}
          label={TITLES.bs}
          disabled={!vesPerUsdt}
          value={dollars && vesPerUsdt ? toAmountText(decimalOf(dollars) * vesPerUsdt) : ''}
          onChange={(bolivars) => setDollars(bolivars && String(decimalOf(bolivars) / vesPerUsdt!))}
        />
        <MoneyField
          {...AMOUNT}
          label={TITLES.fires}
          value={option.priceAdjustmentFires}
          onChange={(priceAdjustmentFires) => onChange({ ...option, priceAdjustmentFires })}
        />
      </div>
      <IconButton
        isPlain
        label="Quitar elemento"
        icon={<X />}
        className="max-md:hidden"
        onClick={onRemove}
      />
      {option.linked_product_id && (
        <LinkedProduct
          {...editing}
          product={linkable.find(({ id }) => sameId(id, option.linked_product_id))}
          isRead={linkable.length > 0}
        />
      )}
    </div>
  )
}

/** "#color" asks for a colour, and "@" for one of the store's products. */
function Name({
  option,
  onChange,
  linkable,
  error,
  onPickColour,
}: OptionProps & { linkable: Product[]; error?: string | null; onPickColour: () => void }) {
  // Null means that no product is being looked for. The checks are against null, so an empty
  // string still counts as a search and keeps the list open.
  const [query, setQuery] = useState<string | null>(null)
  const { color } = parseColorTag(option.name)
  const type = (name: string) => {
    // Returns before onChange, so the finished "#color" never becomes the option's name; the
    // picker supplies the name instead.
    if (name.trim() === '#color') return onPickColour()
    const mention = mentionIn(name)
    setQuery(mention)
    // Starting a mention drops the earlier link, and with it the quantity line, until a product is
    // chosen. Any other edit of the name leaves the link as it is.
    onChange({ ...option, name, ...(mention !== null && { linked_product_id: '' }) })
  }
  return (
    <SuggestField
      label="Nombre del elemento"
      isLabelHidden
      error={error}
      placeholder="Nombre del elemento (Ej: #color, @ para buscar productos)"
      className="flex-1"
      start={
        color && (
          <span
            title="Vista"
            className="size-4 rounded-full ring ring-line"
            style={{ background: color }}
          />
        )
      }
      value={option.name}
      onChange={type}
      isOpen={query !== null}
      onOpenChange={(isOpen) => !isOpen && setQuery(null)}
      noneText="No hay coincidencias"
      suggestions={query === null ? [] : linkable.filter(matching(query)).slice(0, MOST_MATCHES)}
      keyOf={({ id }) => id}
      onChoose={(product) => onChange(linkedTo(option, product))}
      renderSuggestion={({ name, sku }) => (
        <>
          <div className="font-semibold">{name}</div>
          {sku && <div className="text-note text-soft">SKU: {sku}</div>}
        </>
      )}
    />
  )
}

/**
 * Warns of a unit that doesn't fit the linked product: a kilo sold from a stock of sacks would take a whole
 * sack, and a quarter of a kilo given in pieces would take one piece.
 */
function countingNote(option: ModifierOption, { unit, stock }: Product): string | null {
  const given = option.linked_product_unit
  // Compares what a sale takes with what was entered, counting an unusable entry as 1. A
  // difference means that quantityOf changed the amount, and this note goes before the one about
  // units.
  if (quantityOf(option) !== (positive(quantityIn(option.linked_product_qty, given)) ?? 1)) {
    return `Por unidad van enteros: cada venta quita ${quantityOf(option)}. Si es por peso, elige «kg».`
  }
  const counted = countedIn(unit, given)
  // Only a mismatch is worth a note: the option's amount has a measure while the product's own
  // unit has none.
  if (!measureOf(counted) || measureOf(unit)) return null
  // Formatted for Venezuela, so 0.5 reads "0,5".
  const used = amountOfProduct(quantityOf(option), given, unit).toLocaleString('es-VE')
  return `Cada venta quita ${used} de su stock (${formatCount(stock)}): cuéntalo en ${counted}, no por saco o envase.`
}

/** Says that the shop hides the option once the linked product has run out. */
const StockNote = ({ option, product }: Pick<OptionProps, 'option'> & { product: Product }) => (
  <p className="basis-full text-note wrap-anywhere text-soft md:text-right">
    Solo se vende mientras alcance «{product.name}». {countingNote(option, product)}
  </p>
)

/**
 * Quantity and unit go through withAmount along with the product, not through a plain spread like
 * the other fields. Without a product both can still be edited, but the stock note is left out.
 * The typed quantity is passed through quantityOf, so the field holds the amount that a sale would
 * take.
 */
const LinkedProduct = ({
  option,
  onChange,
  product,
  isRead,
}: OptionProps & { product?: Product; isRead: boolean }) => (
  <div className="flex min-w-0 basis-full flex-wrap items-end gap-2 pb-2 md:pr-13">
    <p className="flex min-h-12 min-w-0 flex-1 items-center gap-2 text-note text-soft md:justify-end md:pr-2">
      <Link2 aria-label="Producto vinculado" className="size-4 shrink-0 text-accent" />
      <span className="truncate">{product?.name ?? (isRead && 'Producto eliminado')}</span>
    </p>
    <MoneyField
      isCompact
      sign={null}
      label="Cant."
      placeholder="1"
      className="w-22 md:w-28"
      value={option.linked_product_qty}
      // An emptied field stays empty, so that another number can be typed.
      read={(typed) => typed && String(quantityOf({ ...option, linked_product_qty: typed }))}
      onChange={(linked_product_qty) =>
        onChange(withAmount(option, { linked_product_qty }, product))
      }
    />
    <SelectField
      label="Unid."
      options={UNITS}
      className="w-28"
      value={option.linked_product_unit}
      onChange={(linked_product_unit) =>
        onChange(withAmount(option, { linked_product_unit }, product))
      }
    />
    {product && <StockNote {...{ option, product }} />}
  </div>
)
