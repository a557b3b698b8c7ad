/*
 * Edits the groups of options that buyers choose from. The groups live in the form: a row hands
 * its whole option to its group, the group hands up a partial change, and Modifiers builds the
 * next array and passes it to setGroups, which also keeps the product's stock field in step with
 * the counted variants. The colour picker is shared by all rows, so its target is kept here rather
 * than in a row. The remaining local state only remembers that counting a second group was
 * refused.
 */
import { useState } from 'react'
import { formatCount } from '@/core/format'
import type { WireId } from '@/core/wire'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Field, inputClass } from '@/ui/fields/Field'
import { TextField } from '@/ui/fields/TextField'
import { Switch } from '@/ui/fields/Toggles'
import { ColorPickerModal } from './ColorPickerModal'
import { idAfter, type ModifierGroup, newGroup, newOption, variantStock } from './modifierGroups'
import { type OptionContext, OptionRow, OptionTitles } from './OptionRow'
import { WordButton } from './parts'
import type { ProductFormState } from './productDraft'
import { whatBuyersMeet } from './whatBuyersMeet'

/**
 * What is left after form is taken out is the OptionContext, which passes through Group untouched
 * to each row.
 */
export function Modifiers({ form, ...context }: OptionContext & { form: ProductFormState }) {
  const { groups, price_usdt } = form.values
  // Holds ids rather than places, and undefined means that the picker is closed.
  const [colourTarget, setColourTarget] = useState<{ groupId: string; optionId: WireId }>()

  // Edits must come through here, since writing groups to the form directly would skip both the
  // dirty flag and the stock sum.
  const setGroups = (next: ModifierGroup[]) => {
    const counted = variantStock(next)
    form.set({ groups: next, isModifiersDirty: true })
    // The sum of the variants goes into the stock field, and stays when they are no longer counted. If none was
    // counted, the field keeps the product's own stock.
    if (counted !== null && counted !== (variantStock(groups) ?? 0)) {
      // With 12 in the stock field, switching on a group without amounts compares 0 with null ?? 0
      // and leaves the 12. A sum going from 5 to 8 writes "8", and from 5 to 0 writes "0". An edit
      // that leaves the sum alone, such as a new group name, doesn't touch the field.
      form.set({ stock: String(counted) })
    }
  }
  // Puts the picked colour in place of the option's whole name. Both ids are compared because a
  // new option's id is worked out from its own group's options alone, so options of two groups may
  // share one.
  const nameTarget = (name: string) =>
    setGroups(
      groups.map((group) => ({
        ...group,
        options: group.options.map((option) =>
          group.id === colourTarget?.groupId && option.id === colourTarget.optionId
            ? { ...option, name }
            : option,
        ),
      })),
    )

  // Error names follow places: groups.0 is the name of the first group and groups.0.2 that of its
  // third option. The whole list goes to whatBuyersMeet along with a place, so a group's note is
  // worked out again when another group changes.
  return (
    <section className="col-span-full grid grid-cols-1 gap-3">
      <div className="flex items-center justify-between gap-3">
        <h3 className="text-section">Configuración de modificadores</h3>
        <Button
          look="quiet"
          size="small"
          className="shrink-0"
          onClick={() => setGroups([...groups, newGroup(idAfter(groups))])}
        >
          + Agregar grupo
        </Button>
      </div>
      {groups.length === 0 && (
        <p className="rounded-card bg-raised/60 p-4 text-soft">
          Define grupos como <b>Tamaño</b> (Carta, Oficio) o <b>Ingredientes</b> (maíz, jamón,
          tocineta).
        </p>
      )}
      {groups.map((group, place) => (
        <Group
          key={group.id}
          {...{ group, context }}
          forBuyers={whatBuyersMeet(groups, place, price_usdt)}
          isOtherCounted={groups.some((other) => other !== group && other.tracks_stock)}
          error={form.errorOf(`groups.${place}`)}
          optionErrors={group.options.map((_, row) => form.errorOf(`groups.${place}.${row}`))}
          onChange={(changes) => setGroups(groups.with(place, { ...group, ...changes }))}
          onRemove={() => setGroups(groups.toSpliced(place, 1))}
          onPickColour={(optionId) => setColourTarget({ groupId: group.id, optionId })}
        />
      ))}
      {groups.length > 0 && (
        <p className="text-note text-soft">
          Su precio se suma al del producto: pon en el producto el más bajo.
          {/* Says it here, as on a phone the field's own example is cut off before its "@". */}
          {context.linkable.length > 0 &&
            ' ¿Un elemento gasta otro de tus productos? Escríbelo con @ y su stock bajará con cada venta.'}
        </p>
      )}
      <ColorPickerModal
        isOpen={colourTarget !== undefined}
        onClose={() => setColourTarget(undefined)}
        onColorSelect={nameTarget}
      />
    </section>
  )
}

/**
 * Keeps no copy of the group. Changes are merged over the group as last rendered, so fields that
 * must change together belong in one onChange call; a second call in the same event would start
 * from the old group and undo the first.
 */
function Group({
  group,
  context,
  forBuyers,
  isOtherCounted,
  error,
  optionErrors,
  onChange,
  onRemove,
  onPickColour,
}: {
  group: ModifierGroup
  context: OptionContext
  /**
   * When there is an optional part, it is itself a set of group changes, applied as it is when the
   * buyer note's button is pressed.
   */
  forBuyers: ReturnType<typeof whatBuyersMeet>
  /** Another group is counted too: buyers take one unit of each, and pay for two. */
  isOtherCounted: boolean
  /** The error of the group's name. */
  error: string | null
  /** The errors of its options' names. */
  optionErrors: readonly (string | null)[]
  onChange: (changes: Partial<ModifierGroup>) => void
  onRemove: () => void
  onPickColour: (optionId: WireId) => void
}) {
  const { options, tracks_stock: tracksStock } = group
  // The alert also asks for isOtherCounted, so it goes away by itself once the other group is no
  // longer counted.
  const [wasRefused, setWasRefused] = useState(false)
  const count = (tracks_stock: boolean) => {
    // Only switching on can be refused. A group that is already counted can be switched off even
    // while another is counted too.
    const isRefused = tracks_stock && isOtherCounted
    setWasRefused(isRefused)
    // After a refusal nothing is sent up, and the switch stays off because it shows the group's
    // own value.
    if (!isRefused) onChange({ tracks_stock })
  }
  // The total covers this group alone, as variantStock gets a list with just this one in it, while
  // the product's stock field takes the sum over the whole list.
  return (
    <div
      role="group"
      aria-label={group.groupName || 'Grupo nuevo'}
      className="grid grid-cols-1 gap-3 rounded-card bg-raised/60 p-3 md:p-4"
    >
      <div className="flex flex-wrap items-end gap-3">
        <TextField
          label="Nombre del modificador"
          placeholder="Ej: Tamaño, Ingredientes"
          className="grow basis-full md:basis-0"
          value={group.groupName}
          error={error}
          onChange={(groupName) => onChange({ groupName })}
        />
        <TextField
          label="Máx. seleccionables"
          type="number"
          min={1}
          className="w-36 max-md:grow"
          value={group.maxSelection}
          onChange={(maxSelection) => onChange({ maxSelection })}
        />
        <Field label="Color" className="w-16">
          {(control) => (
            <input
              {...control}
              type="color"
              value={group.color}
              onChange={({ target }) => onChange({ color: target.value })}
              className={cx(inputClass, 'cursor-pointer p-2!')}
            />
          )}
        </Field>
        <div className="flex items-center justify-between gap-2 max-md:basis-full md:h-12 md:pl-2">
          <Switch label="¿Stock?" checked={tracksStock} onChange={count} />
          <button type="button" className="min-h-11 px-2 font-semibold text-bad" onClick={onRemove}>
            Quitar
          </button>
        </div>
      </div>
      {wasRefused && isOtherCounted && (
        <p role="alert" className="tint rounded-lg px-3 py-1.5 text-note font-semibold text-coin">
          Junta talla y color en un grupo: «M rojo».
        </p>
      )}
      {tracksStock && (
        <div className="tint rounded-lg px-3 py-1.5 text-note text-accent">
          <p className="flex justify-between font-semibold">
            <span>Inventario por Variante</span>
            <span>Total: {formatCount(variantStock([group]))} unidades</span>
          </p>
          <p className="text-soft">
            Cada elemento se vende como una unidad. Para un ingrediente, escribe @ y elige su
            producto.
          </p>
        </div>
      )}
      <div className="grid grid-cols-1 gap-2">
        {options.length > 0 && <OptionTitles tracksStock={tracksStock} />}
        {options.map((option, place) => (
          <OptionRow
            key={option.id}
            {...{ option, tracksStock, ...context }}
            error={optionErrors[place]}
            onChange={(next) => onChange({ options: options.with(place, next) })}
            onRemove={() => onChange({ options: options.toSpliced(place, 1) })}
            onPickColour={() => onPickColour(option.id)}
          />
        ))}
      </div>
      <div className="py-1">
        <WordButton
          onClick={() => onChange({ options: [...options, newOption(idAfter(options))] })}
        >
          + Agregar elemento
        </WordButton>
      </div>
      {forBuyers && (
        <p className="text-note wrap-anywhere text-soft">
          {forBuyers.text}{' '}
          {forBuyers.optional && (
            <WordButton onClick={() => onChange(forBuyers.optional!)}>
              Son extras: que sea opcional
            </WordButton>
          )}
        </p>
      )}
    </div>
  )
}
