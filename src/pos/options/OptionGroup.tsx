/*
 * Shows one group of a product's options, as steppers when variants are counted and as chips
 * otherwise. Nothing is stored here: what is chosen is read from `selection`, and each press or
 * step builds a new selection and hands it to `onSelect`. The parent must pass that back for the
 * change to be seen.
 */
import { formatUsd } from '@/core/format'
import { sameId } from '@/core/wire'
import { OptionName } from '@/options/OptionName'
import {
  chosenOf,
  chosenUnitsOf,
  countVariant,
  type SoldGroup,
  type ModifierSelection,
  stockOf,
  toggleOption,
} from '@/store/products/modifierSelection'
import { modifierPriceUsd } from '@/store/products/prices'
import type { ProductModifier } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { Chip } from '@/ui/Chip'
import { cx } from '@/ui/cx'
import { Stepper } from '@/ui/fields/Stepper'

/**
 * Inclusive: 5 left is a warning, 6 is not.
 */
const LOW_STOCK = 5

interface OptionGroupProps {
  group: SoldGroup
  selection: ModifierSelection
  onSelect: (selection: ModifierSelection) => void
  /** Called after a chip was pressed, which may open a form or the calendar. */
  onPress: (option: ProductModifier) => void
}

/**
 * A counted group is explained first, whatever its `max`. Otherwise 1 asks for one option, 3 gives
 * "(hasta 3)", and Infinity adds nothing because there is no limit to tell.
 */
const howToChoose = ({ isCounted, max }: SoldGroup) => {
  if (isCounted) return ' (cantidad por variante)'
  return max === 1 ? ' (elige una opción)' : max === Infinity ? '' : ` (hasta ${max})`
}

export function OptionGroup(props: OptionGroupProps) {
  const { group } = props
  // Chosen for the whole group, so chips and steppers never mix within one.
  const Option = group.isCounted ? Variant : OptionChip
  return (
    <fieldset className="min-w-0">
      <legend className="mb-2 font-semibold">
        {group.name}
        <span className="font-normal text-faint">{howToChoose(group)}</span>
      </legend>
      <div className={group.isCounted ? 'grid gap-2' : 'flex flex-wrap gap-2'}>
        {group.options.map((option) => (
          <Option key={option.id} {...props} option={option} />
        ))}
      </div>
    </fieldset>
  )
}

type OptionProps = OptionGroupProps & { option: ProductModifier }

function OptionChip({ group, option, selection, onSelect, onPress }: OptionProps) {
  // Shown only above zero; an option without a surcharge has no price on its chip.
  const extra = modifierPriceUsd(option)
  return (
    <Chip
      isChosen={chosenOf(selection, group).some((id) => sameId(id, option.id))}
      onClick={() => {
        // The new selection is handed over before `onPress`, which may open something that builds
        // on it. Both run on every press, whichever way the option is toggled.
        onSelect(toggleOption(selection, group, option))
        onPress(option)
      }}
    >
      <OptionName option={option} />
      {extra > 0 && <span className="text-note text-soft">(+{formatUsd(extra)})</span>}
    </Chip>
  )
}

/**
 * Takes no `onPress`: stepping a count changes only the selection.
 */
function Variant({ group, option, selection, onSelect }: OptionProps) {
  // At 0 the stepper gives way to "Agotado". Otherwise this is the stepper's upper limit, even if
  // the number itself is hidden because the option lacks `tracks_stock`.
  const stock = stockOf(option)
  // Unlike a chip, a variant without a surcharge says so, with "Incluido".
  const extra = modifierPriceUsd(option)
  return (
    <div className="flex min-h-15 items-center gap-3 rounded-field border border-line py-1.5 pr-2 pl-4">
      <div className="min-w-0 flex-1">
        <p className={cx('font-semibold', stock === 0 && 'text-faint line-through')}>
          <OptionName option={option} />
        </p>
        <p className="text-note text-soft">{extra > 0 ? `+${formatUsd(extra)}` : 'Incluido'}</p>
      </div>
      {stock === 0 ? (
        <Badge tone="bad">Agotado</Badge>
      ) : (
        <>
          {option.tracks_stock && (
            <Badge tone={stock <= LOW_STOCK ? 'warning' : 'good'}>{stock}</Badge>
          )}
          <Stepper
            label={option.name}
            count={chosenUnitsOf(selection, group, option)}
            max={stock}
            onStep={(by) => onSelect(countVariant(selection, group, option, by))}
          />
        </>
      )}
    </div>
  )
}
