/*
 * Edits the two lists of a recipe draft: the products it makes and the components it uses. Both
 * field groups are controlled by the form: they read their list from `form.values` and write a
 * complete new list back through `form.set`, without state of their own. The lists are copied with
 * `with` and `toSpliced` and never changed in place. The stock supplies the names to choose from,
 * while the draft keeps only ids, as text.
 */
import { Trash2 } from 'lucide-react'
import type { FormOf } from '@/core/writes/useForm'
import type { Product } from '@/store/records'
import { STOCK_UNITS } from '@/store/stock/stockUnits'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { IconButton } from '@/ui/IconButton'
import { QuantityField } from '../inventory/QuantityField'
import type { Stock } from '../inventory/useStock'
import { type ComponentRow, newComponentRow, type RecipeDraft } from './recipeDraft'

/**
 * The values are those of `ComponentRow.type`. `as const` keeps them as literals, so a choice can
 * be stored in a row without a cast.
 */
const TYPES = [
  { value: 'ingredient', label: 'Ingrediente' },
  { value: 'product', label: 'Producto' },
] as const

/** The products to choose from. A chosen one that was deleted stays listed, so that it can be deselected. */
function productChoices(products: Product[], chosen: string) {
  const choices = products.map(({ id, name }) => ({ value: String(id), label: name }))
  // No choice counts as known, since the placeholder stands for it. If "7" is chosen and no
  // product has that id, an extra option with the value "7" is added.
  const isKnown = !chosen || choices.some(({ value }) => value === chosen)
  return isKnown ? choices : [...choices, { value: chosen, label: 'Producto desconocido' }]
}

/**
 * The first row is the main product and carries the button that adds a row; the others carry one
 * that removes them. As the first can't be removed, the list keeps at least one entry, which may
 * be "". The rows are plain strings without an identity, so their place serves as the key.
 */
export function TargetFields({ form, stock }: { form: FormOf<RecipeDraft>; stock: Stock }) {
  const { targets } = form.values
  const set = (next: string[]) => form.set({ targets: next })
  return (
    <div className="grid gap-2">
      {targets.map((value, place) => (
        <div key={place} className="grid grid-cols-[1fr_auto] items-end gap-2">
          <SelectField
            value={value}
            options={productChoices(stock.products, value)}
            label={place === 0 ? 'Producto destino (opcional)' : `Producto adicional ${place}`}
            isLabelHidden={place > 0}
            placeholder={place === 0 ? 'Sin producto asociado' : 'Selecciona producto adicional'}
            onChange={(id) => set(targets.with(place, id))}
          />
          <Button
            look="plain"
            className="px-2!"
            value={place && targets.length}
            onClick={() => set(place === 0 ? [...targets, ''] : targets.toSpliced(place, 1))}
          >
            {place === 0 ? '+ Agregar' : 'Quitar'}
          </Button>
        </div>
      ))}
    </div>
  )
}

/**
 * One row per component, with its kind, source, quantity and unit. The last remaining row has no
 * remove button, so there is a row left to fill in and to show the error on.
 */
export function ComponentFields({ form, stock }: { form: FormOf<RecipeDraft>; stock: Stock }) {
  const { components } = form.values
  const set = (next: ComponentRow[]) => form.set({ components: next })
  // The second select depends on the kind of the row: it lists either products or ingredients, and
  // its label and placeholder change along with them.
  const sourceOf = ({ type, sourceId }: ComponentRow) => {
    if (type === 'product') {
      return {
        label: 'Producto',
        placeholder: 'Selecciona producto',
        options: productChoices(stock.products, sourceId),
      }
    }
    // The stock unit is added to the name, as in "Harina (kg)", because the row may use another
    // unit than the stock does.
    return {
      label: 'Ingrediente',
      placeholder: 'Selecciona ingrediente',
      options: stock.ingredients.map(({ id, name, unit }) => ({
        value: String(id),
        label: unit ? `${name} (${unit})` : name,
      })),
    }
  }
  return (
    <Section title="Componentes de la receta">
      {components.map((row, place) => {
        // Replaces one row and keeps its other fields, `key` included. A change of type must also
        // clear `sourceId`, or the id of an ingredient would be looked up among the products.
        const change = (fields: Partial<ComponentRow>) =>
          set(components.with(place, { ...row, ...fields }))
        // The key belongs to the row and not to its place, so removing a row in the middle leaves
        // the inputs of the later ones attached to their own data. The error concerns the whole
        // list and is therefore shown once, on the first row.
        return (
          <fieldset
            key={row.key}
            aria-label={`Componente ${place + 1}`}
            className="grid min-w-0 grid-cols-[1fr_1fr_auto] items-start gap-2 border-line max-md:border-t max-md:pt-3 md:grid-cols-[9.5rem_1fr_8rem_11rem_auto]"
          >
            <SelectField
              label="Tipo"
              options={TYPES}
              value={row.type}
              onChange={(type) => change({ type, sourceId: '' })}
            />
            <SelectField
              {...sourceOf(row)}
              className="max-md:col-span-2"
              error={place === 0 ? form.errorOf('components') : null}
              value={row.sourceId}
              onChange={(sourceId) => change({ sourceId })}
            />
            <QuantityField
              label="Cantidad"
              unit={row.unit}
              value={row.quantity}
              onChange={(quantity) => change({ quantity })}
            />
            <SelectField
              label="Unidad"
              options={STOCK_UNITS}
              value={row.unit}
              onChange={(unit) => change({ unit })}
            />
            {components.length > 1 && (
              <IconButton
                isPlain
                label="Quitar"
                icon={<Trash2 />}
                className="mt-6.5"
                onClick={() => set(components.toSpliced(place, 1))}
              />
            )}
          </fieldset>
        )
      })}
      <Button
        look="quiet"
        size="small"
        className="justify-self-start"
        onClick={() => set([...components, newComponentRow()])}
      >
        + Agregar componente
      </Button>
    </Section>
  )
}
