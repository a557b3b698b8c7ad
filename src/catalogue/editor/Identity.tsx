/*
 * Renders the part of the product form that says what an item is, with its kind, name, code,
 * stock, category and description. All values live in the form state passed in, and changes go
 * back through it; just the open state of the name suggestions is local. Hints are worked out at
 * each render from the form, the stored product and the store's other products. They tell the user
 * when a code is already taken, when an emptied field keeps its stored value and when stock can't
 * be typed.
 */
import { useState } from 'react'
import { formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { plainText } from '@/core/search'
import { digitsOf } from '@/core/typedNumbers'
import { sameId } from '@/core/wire'
import type { Dashboard } from '@/store/dashboard'
import type { Product } from '@/store/records'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { SuggestField } from '@/ui/fields/SuggestField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { FieldFrame, WordButton } from './parts'
import {
  canBeBooked,
  countedStock,
  editedStockOf,
  type ProductFormState,
  stockOf,
} from './productDraft'
import { calendarSet, kindSet } from './serviceHour'
import { generateNumericSku } from './sku'

const TYPES = [
  { value: 'product', label: 'Producto' },
  { value: 'service', label: 'Servicio' },
] as const
const MOST_SUGGESTIONS = 5

/**
 * False means that no variants are counted, so the stock can be typed. Otherwise a note is
 * returned: a sum of 12 beside stock "12" says that the stock is calculated, and beside "10" it
 * says that the sum will replace it once the variants are corrected.
 */
function variantNote(sum: number | null, stock: string) {
  if (sum === null) return false
  return String(sum) === stock
    ? 'Stock calculado por variantes.'
    : `Las variantes suman ${sum}; al corregirlas, el stock será su suma.`
}

interface NameProps {
  form: ProductFormState
  /** The store's other products. */
  others: Product[]
  /**
   * Called with an existing product when the user picks it from the name suggestions.
   */
  onSelectProduct: (product: Product) => void
}

/** What the item is: kind, name, code, stock, category and description. */
export function Identity({
  dashboard: { store, categories },
  edited,
  onRequestNewCategory,
  ...name
}: NameProps & { dashboard: Dashboard; edited?: Product; onRequestNewCategory: () => void }) {
  // `name` is the rest of the props, passed on whole to `Name`.
  const { form } = name
  const { values } = form
  const stock = edited ? editedStockOf(values, edited) : stockOf(values)
  // Any note also disables the stock field. The service note comes first, so variants aren't
  // considered for a service.
  const stockNote =
    values.product_type === 'service'
      ? 'Los servicios no usan stock (se trata como 0 siempre).'
      : variantNote(countedStock(values), stock)
  // A stock of null means that the product isn't counted, and never runs out.
  const isSoldOut = toNumber(stock) === 0 && edited?.stock !== null
  // An empty code is skipped, or it would match other products without one. The match gives a hint
  // and doesn't block the form.
  const bearer = values.sku && name.others.find(({ sku }) => sku === values.sku)
  // An emptied field is left out of the update, so the stored value stays. The screen has to say so.
  const keptSku = !values.sku && edited?.sku
  // Set while the field is empty and the edited product's category is still in the store's list,
  // so the hint can name it.
  const keptCategory =
    !values.category_id && categories.find(({ id }) => sameId(id, edited?.category_id))
  // In the stock field `value` has to follow the spread of `form.field`, because the stock shown
  // may be worked out instead of being the typed value.
  return (
    <>
      <div className="grid gap-x-3 gap-y-4 md:grid-cols-[9rem_1fr]">
        <SelectField
          label="Tipo de ítem"
          options={TYPES}
          value={values.product_type}
          onChange={(type) => form.set(kindSet(values, type, store))}
        />
        <Name {...name} />
      </div>
      {canBeBooked(values, store) && <Calendar form={form} />}
      <div className="grid grid-cols-2 gap-3">
        <TextField
          label="SKU"
          labelEnd={
            <WordButton onClick={() => form.set({ sku: generateNumericSku() })}>Generar</WordButton>
          }
          placeholder="Solo números"
          inputMode="numeric"
          value={values.sku}
          hint={
            bearer
              ? `Ya es el de ${bearer.name}`
              : keptSku && `Vacío, sigue el ${keptSku}. Para quitarlo, genera otro.`
          }
          onChange={(text) => form.set({ sku: digitsOf(text) })}
        />
        <MoneyField
          isCompact
          label="Stock"
          placeholder="0"
          decimals={0}
          disabled={Boolean(stockNote)}
          hint={stockNote || (isSoldOut && 'Con 0 no se vende ni se ve en tu tienda')}
          {...form.field('stock')}
          value={stock}
        />
      </div>
      <SelectField
        label="Categoría"
        labelEnd={<WordButton onClick={onRequestNewCategory}>Nueva</WordButton>}
        placeholder="Sin categoría"
        hint={keptCategory && `Sigue en «${keptCategory.name}» hasta que elijas otra.`}
        options={categories.map((one) => ({ value: String(one.id), label: one.name }))}
        {...form.field('category_id')}
      />
      <TextArea label="Descripción" {...form.field('description')} />
    </>
  )
}

/** Suggests products with a similar name, so that none is entered twice. */
function Name({ form, others, onSelectProduct }: NameProps) {
  // Starts closed and opens on typing, so a form that already has a name doesn't greet the user
  // with suggestions.
  const [isSuggesting, setIsSuggesting] = useState(false)
  const stop = () => setIsSuggesting(false)
  const typed = plainText(form.values.name.trim())
  // Both names go through `plainText`, so they are compared in the same form. The typed text may
  // stand anywhere in the other name, and must have at least two characters, since one would match
  // far too much. Of eight matches the first five are shown.
  const similar =
    isSuggesting && typed.length >= 2
      ? others.filter(({ name }) => plainText(name).includes(typed))
      : []
  // This `onChange` replaces the one from `form.field`, so it has to set the name itself.
  // `onOpenChange` is used just for closing; opening is left to typing.
  return (
    <SuggestField
      label="Nombre"
      {...form.field('name')}
      onChange={(name) => {
        form.set({ name })
        setIsSuggesting(true)
      }}
      isOpen={isSuggesting}
      onOpenChange={(isOpen) => !isOpen && stop()}
      heading={{
        text: '✨ PRODUCTOS EXISTENTES (CLICK PARA EDITAR)',
        closeLabel: 'Ocultar sugerencias',
        onClose: stop,
      }}
      suggestions={similar.slice(0, MOST_SUGGESTIONS)}
      keyOf={({ id }) => id}
      onChoose={onSelectProduct}
      renderSuggestion={({ name, sku, price_usdt }) => (
        <div className="flex items-center justify-between gap-3">
          <div className="min-w-0">
            <div className="truncate font-semibold">{name}</div>
            <div className="text-note text-soft">{sku ? `SKU: ${sku}` : 'Sin SKU'}</div>
          </div>
          {formatUsd(price_usdt)}
        </div>
      )}
    />
  )
}

/** An hour ends on the day on which it begins, so a longer one is probably a slip. */
const LONG_MINUTES = 8 * 60

/**
 * The warning starts above 480 minutes: 480 keeps the usual hint and 481 changes it. An empty
 * field counts as 0 and gives no warning. The duration is asked for while the calendar is switched
 * on.
 */
const Calendar = ({ form }: { form: ProductFormState }) => (
  <FieldFrame title="Calendario de citas">
    <Checkbox
      label="Activar calendario para este servicio"
      hint="Tus clientes eligen hora con quien «Acepta citas» (Configuración, «Staff») y tiene horario en «Mis citas»."
      checked={form.values.has_calendar}
      onChange={(isOn) => form.set(calendarSet(form.values, isOn))}
    />
    {form.values.has_calendar && (
      <TextField
        label="Duración estándar (minutos)"
        hint={
          Number(form.values.default_duration_minutes) > LONG_MINUTES
            ? 'Debe caber en un solo día de quien atiende, o nadie podrá reservar. ¿Dura varios días? Pon lo que toma recibirlo.'
            : 'Se usará como duración por defecto de la cita al reservar desde la tienda o el POS.'
        }
        type="number"
        min={5}
        step={5}
        placeholder="Ej: 30"
        {...form.field('default_duration_minutes')}
      />
    )}
  </FieldFrame>
)
