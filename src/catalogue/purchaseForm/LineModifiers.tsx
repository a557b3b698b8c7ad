/*
 * Edits how many of each modifier option an invoice line buys, and at what cost. Options that the
 * linked product already has are stored by their id in selectedModifiers, while new ones are typed
 * as groups of options in newModifiersDraft. The typed values are all kept on the line: a field
 * sends a patch upwards, from option to group to line, and each level puts it into its own list
 * before passing that on. The result reaches the line through form.updateItem and comes back down
 * as props.
 */
import { Plus, X } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { parseModifierColorFromName } from '@/store/products/colorNames'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { QuantityField } from '../inventory/QuantityField'
import {
  type BoughtOption,
  emptyGroup,
  emptyOption,
  type NewModifierGroupDraft,
  type NewOptionDraft,
  NOT_BOUGHT,
  patched,
  without,
} from './lines'
import type { LineProps } from './usePurchaseInvoiceForm'

/**
 * The dynamic import keeps the picker's code out of this module until it is asked for.
 */
const ColorPickerModal = lazyPart(() =>
  import('../editor/ColorPickerModal').then((m) => m.ColorPickerModal),
)

const Heading = ({ children }: { children: string }) => (
  <h3 className="text-note font-semibold">{children}</h3>
)

/** How many of each option were bought: of the product's own options, and of new ones. */
export function LineModifiers({ form, line }: LineProps) {
  const { unit, selectedModifiers, newModifiersDraft: groups } = line
  // A line without a linked product has no options to choose from, so only new groups can be
  // added.
  const existing = line.product?.modifiers ?? []
  // This replaces the whole list, so callers have to pass the groups that stay as well as the
  // changed one.
  const setGroups = (newModifiersDraft: NewModifierGroupDraft[]) =>
    form.updateItem(line.key, { newModifiersDraft })

  return (
    <div className="grid min-w-0 grid-cols-1 gap-2 @3xl:@max-4xl:col-span-2">
      {existing.length > 0 && <Heading>Modificadores existentes</Heading>}
      {existing.map(({ id, name }) => {
        // An option that was never touched has no entry and shows NOT_BOUGHT. Its entry is made by
        // the first edit.
        const bought = selectedModifiers[id] ?? NOT_BOUGHT
        // Both spreads are needed. Typing a quantity of 3 for option 7 keeps the entries of the
        // other options, and within entry 7 it keeps the cost and replaces only qty.
        const update = (patch: Partial<BoughtOption>) =>
          form.updateItem(line.key, {
            selectedModifiers: { ...selectedModifiers, [id]: { ...bought, ...patch } },
          })
        return (
          <div
            key={id}
            role="group"
            aria-label={name}
            className="grid grid-cols-3 items-center gap-2"
          >
            <span className="flex items-center gap-2">
              <Swatch name={name} />
              {name}
            </span>
            <QuantityAndCost {...{ bought, unit }} quantityLabel="Cantidad" onChange={update} />
          </div>
        )
      })}

      <Heading>Nuevos modificadores</Heading>
      {groups.map((group) => (
        <NewGroup
          key={group.key}
          {...{ group, unit }}
          onChange={(patch) => setGroups(patched(groups, group.key, patch))}
          onRemove={() => setGroups(without(groups, group.key))}
        />
      ))}
      <AddButton onClick={() => setGroups([...groups, emptyGroup()])}>Grupo modificador</AddButton>
    </div>
  )
}

const AddButton = (props: { onClick: () => void; children: string }) => (
  <Button look="quiet" size="small" icon={<Plus />} className="justify-self-start" {...props} />
)

/**
 * The colour is part of the option's name and isn't stored apart from it. For a name without one
 * nothing is drawn.
 */
function Swatch({ name }: { name: string }) {
  const { color } = parseModifierColorFromName(name)
  return (
    color && (
      <span
        className="block size-4 shrink-0 rounded-full border border-line"
        style={{ background: color }}
      />
    )
  )
}

/** In these narrow rows a field shows its name as a placeholder. */
const named = (label: string) => ({ label, placeholder: label, isLabelHidden: true })

/**
 * Returns a fragment, so that both fields become cells of the caller's grid: the last two of three
 * columns for an existing option, the first two for a new one. Each field patches only its own
 * key, so an edit of the quantity can't overwrite the cost.
 */
const QuantityAndCost = ({
  bought,
  unit,
  quantityLabel,
  onChange,
}: {
  /**
   * A new option fits here too, as its draft has the same qty and cost.
   */
  bought: BoughtOption
  /** The unit of the line. */
  unit: string
  quantityLabel: string
  onChange: (patch: Partial<BoughtOption>) => void
}) => (
  <>
    <QuantityField
      {...named(quantityLabel)}
      unit={unit}
      value={bought.qty}
      onChange={(qty) => onChange({ qty })}
    />
    <MoneyField
      isCompact
      // In dollars, even on an invoice in bolívares.
      {...named('Costo $')}
      decimals={4}
      value={bought.cost}
      onChange={(cost) => onChange({ cost })}
    />
  </>
)

/**
 * What a group and an option have in common. Neither knows its place in the list: the parent binds
 * the key in both callbacks, and a patch holds only the changed fields.
 */
interface DraftProps<Draft> {
  unit: string
  onChange: (patch: Partial<Draft>) => void
  onRemove: () => void
}

/**
 * An edit inside an option becomes a patch of the group's whole options list. A price typed in the
 * second of three options arrives here as { price } and leaves as { options } with all three.
 */
function NewGroup({
  group: { groupName, options },
  unit,
  onChange,
  onRemove,
}: DraftProps<NewModifierGroupDraft> & { group: NewModifierGroupDraft }) {
  return (
    <div className="grid grid-cols-1 gap-3 rounded-field border border-line p-2">
      <div className="flex items-center gap-1">
        <TextField
          {...named('Nombre grupo')}
          className="flex-1"
          value={groupName}
          onChange={(typed) => onChange({ groupName: typed })}
        />
        <IconButton isPlain label="Quitar grupo" icon={<X />} onClick={onRemove} />
      </div>
      {options.map((option) => (
        <NewOption
          key={option.key}
          {...{ option, unit }}
          onChange={(patch) => onChange({ options: patched(options, option.key, patch) })}
          onRemove={() => onChange({ options: without(options, option.key) })}
        />
      ))}
      <AddButton onClick={() => onChange({ options: [...options, emptyOption()] })}>
        Opción
      </AddButton>
    </div>
  )
}

/**
 * The name field also takes a command. Typing "#color", with or without spaces around it, opens
 * the colour picker and isn't passed on, so the draft still has "#colo" from the keystroke before.
 * The name that the picker returns then replaces it; if the picker is closed without a choice,
 * "#colo" stays.
 */
function NewOption({
  option,
  unit,
  onChange,
  onRemove,
}: DraftProps<NewOptionDraft> & { option: NewOptionDraft }) {
  const dialogs = useDialogPile<{ colour: void }>()
  // Checked here as well as in Swatch: the element would count as content for the field's start
  // even when it draws nothing.
  const { color } = parseModifierColorFromName(option.name)
  return (
    <div className="grid grid-cols-[3fr_3fr_5fr] gap-2 border-l-2 border-line pl-2">
      <div className="col-span-full flex items-center gap-1">
        <TextField
          {...named('Nombre')}
          className="flex-1"
          start={color && <Swatch name={option.name} />}
          value={option.name}
          onChange={(name) =>
            name.trim() === '#color' ? dialogs.open('colour') : onChange({ name })
          }
        />
        <IconButton isPlain label="Quitar opción" icon={<X />} onClick={onRemove} />
      </div>
      <QuantityAndCost bought={option} quantityLabel="Cant" {...{ unit, onChange }} />
      <MoneyField
        isCompact
        {...named('Precio +USD')}
        value={option.price}
        onChange={(price) => onChange({ price })}
      />
      <PiledDialog of={dialogs} name="colour">
        {(control) => (
          <ColorPickerModal {...control} onColorSelect={(name) => onChange({ name })} />
        )}
      </PiledDialog>
    </div>
  )
}
