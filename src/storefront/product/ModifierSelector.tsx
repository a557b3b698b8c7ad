/*
 * Turns each option group of a product into a fieldset: rows with steppers if the group is
 * counted, chips if not. The selection belongs to the parent: a press works out a new one from the
 * props and reports it through `onSelect`, and the next render shows it. A chip may also start a
 * form, an appointment, a CV or an immediate addition to the cart, each through a callback of its
 * own.
 */
import { CalendarClock, PencilLine } from 'lucide-react'
import { formatUsd, wordFor } from '@/core/format'
import { sameId, type WireId } from '@/core/wire'
import type { DocumentTemplate } from '@/documents/records'
import { TAGS } from '@/documents/triggers'
import { unitText } from '@/options/optionText'
import { askedBy } from '@/options/whatOptionsAsk'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import { isColorName, parseModifierColorFromName } from '@/store/products/colorNames'
import {
  chosenLines,
  chosenOf,
  chosenUnitsOf,
  countVariant,
  type SoldGroup,
  modifierGroups,
  type ModifierSelection,
  priceOfLines,
  stockOf,
  toggleOption,
} from '@/store/products/modifierSelection'
import { modifierPriceUsd } from '@/store/products/prices'
import type { Product, ProductModifier } from '@/store/records'
import { Chip } from '@/ui/Chip'
import { Stepper } from '@/ui/fields/Stepper'
import { List, ListRow } from '@/ui/lists/List'

interface ModifierSelectorProps {
  product: Product
  selection: ModifierSelection
  /**
   * Gets a complete selection that takes the place of `selection`, not just the change.
   */
  onSelect: (selection: ModifierSelection) => void
  documents: readonly DocFormEntry[]
  templates: readonly DocumentTemplate[]
  hasAppointment: boolean
  /** The most units that all counted variants may have together. */
  most?: number
  /** Adds one unit at once, with the colour that was just chosen. Absent while more must be chosen. */
  onQuickAdd?: (selection: ModifierSelection) => void
  onDocTrigger: (templateId: WireId) => void
  /** Absent if no appointments can be made here. */
  onCalendarTrigger?: () => void
  /** Absent if the CV builder can't lead back here. */
  onCvTrigger?: (option: ProductModifier) => void
}

/** The options of a product: chips to choose from, and variants to count. */
export function ModifierSelector(props: ModifierSelectorProps) {
  // For a counted group, the legend names the smaller of its own limit and `most`: a group of up
  // to 10 with `most` at 3 reads "(hasta 3)". Chips don't look at `most`.
  return modifierGroups(props.product).map((group) => (
    <fieldset key={group.name} className="min-w-0 wrap-anywhere">
      <legend className="mb-2 font-semibold">
        {group.name}
        <span className="font-normal text-faint">
          {limitText(group.isCounted ? Math.min(group.max, props.most ?? Infinity) : group.max)}
        </span>
      </legend>
      {group.isCounted ? (
        <VariantList {...props} group={group} />
      ) : (
        <OptionChips {...props} group={group} />
      )}
    </fieldset>
  ))
}

/**
 * Infinity stands for no limit and adds no text; 4 gives " (hasta 4)".
 */
const limitText = (max: number) =>
  max === 1 ? ' (elige una opción)' : max === Infinity ? '' : ` (hasta ${max})`

interface GroupProps extends ModifierSelectorProps {
  group: SoldGroup
}

function VariantList({ product, group, selection, onSelect, most = Infinity }: GroupProps) {
  const groups = modifierGroups(product)
  // Only works out a selection. Nothing is reported until the result goes to `onSelect`, so
  // `roomFor` can use it for a trial.
  const count = (option: ProductModifier, by: number) =>
    countVariant(selection, group, option, by, groups)
  // The highest count that this option may reach while the others keep theirs. Its own units are
  // taken out on trial and the rest are counted: with `most` at 5, 2 units of this option and 2 of
  // another, 2 remain, so this one may reach 3. Without `most` the result is Infinity, and the
  // stock alone limits the stepper.
  const roomFor = (option: ProductModifier, units: number) =>
    most - priceOfLines(product, chosenLines(product, count(option, -units), 1)).units
  return (
    <List>
      {group.options.map((option) => {
        // At zero the name is struck through and the stepper is gone. From 1 to 3 the row says how
        // many are left; above that it says nothing.
        const stock = stockOf(option)
        const extra = modifierPriceUsd(option)
        const units = chosenUnitsOf(selection, group, option)
        return (
          <ListRow
            key={option.id}
            title={
              <TaggedName
                name={option.name}
                className={stock === 0 ? 'text-faint line-through' : ''}
              />
            }
            note={extra > 0 ? `+${formatUsd(extra)}` : 'Incluido'}
            endNote={
              stock === 0
                ? 'agotado'
                : stock <= 3
                  ? `${wordFor(stock, 'queda', 'quedan')} ${stock}`
                  : undefined
            }
            action={
              stock > 0 && (
                <Stepper
                  label={option.name}
                  count={units}
                  max={Math.min(stock, roomFor(option, units))}
                  onStep={(by) => onSelect(count(option, by))}
                />
              )
            }
          />
        )
      })}
    </List>
  )
}

function OptionChips({ group, selection, onSelect, ...props }: GroupProps) {
  const chosen = chosenOf(selection, group)
  // What a press on the option starts. A CV or an appointment counts only if the parent gave a
  // callback for it, so that no chip promises what can't be opened. A template needs no such
  // check, as `onDocTrigger` is required.
  const triggersOf = (option: ProductModifier) => {
    const { template, isCv, isCalendar } = askedBy(option, props.templates)
    return {
      template,
      isCv: isCv && props.onCvTrigger !== undefined,
      isCalendar: isCalendar && props.onCalendarTrigger !== undefined,
    }
  }
  // One press must settle the group, so only a colour in a group with a single choice qualifies.
  // The hint below the chips uses the same test, which keeps the text true to what a press does.
  const isQuick = (option: ProductModifier) =>
    props.onQuickAdd !== undefined &&
    group.max === 1 &&
    isColorName(option.name) &&
    // An option that asks for a form, a CV or an appointment is never added at once.
    !Object.values(triggersOf(option)).some(Boolean)

  // The selection is reported before anything else starts. `onQuickAdd` gets `next`, because
  // `selection` still holds the old choice until the next render.
  const press = (option: ProductModifier) => {
    const { template, isCv, isCalendar } = triggersOf(option)
    const next = toggleOption(selection, group, option)
    onSelect(next)
    // Pressing a chosen option may take it back, and then nothing must go into the cart. The
    // forms, appointments and CVs below don't ask for this: they open either way.
    const isTakenBack = !chosenOf(next, group).some((id) => sameId(id, option.id))
    if (isQuick(option) && !isTakenBack) props.onQuickAdd?.(next)
    if (template) props.onDocTrigger(template.id)
    if (isCalendar) props.onCalendarTrigger?.()
    if (isCv) props.onCvTrigger?.(option)
  }

  return (
    <>
      <div className="flex flex-wrap gap-2">
        {group.options.map((option) => {
          const { template, isCv, isCalendar } = triggersOf(option)
          // With a template, only a filled-in document of the same id makes the option ready, even
          // if it has an appointment, too. An option that asks for nothing but a CV is never
          // marked as ready.
          const isReady = template
            ? props.documents.some(({ template_id }) => sameId(template_id, template.id))
            : isCalendar && props.hasAppointment
          const extra = modifierPriceUsd(option)
          return (
            <Chip
              key={option.id}
              isChosen={chosen.some((id) => sameId(id, option.id))}
              isDone={isReady}
              icon={isCalendar ? <CalendarClock /> : (template || isCv) && <PencilLine />}
              onClick={() => press(option)}
            >
              <TaggedName name={option.name} unit={unitText(option)} />
              {isReady && <span className="text-note text-good">listo</span>}
              {extra > 0 && <span className="text-note text-soft">(+{formatUsd(extra)})</span>}
            </Chip>
          )
        })}
      </div>
      {group.options.some(isQuick) && (
        <p className="mt-2 text-note text-faint">
          Al tocar un color se agrega una unidad al carrito.
        </p>
      )}
    </>
  )
}

/** An option's name with its colour. Commands in it are shown faintly. */
function TaggedName({
  name,
  unit,
  className,
}: {
  name: string
  unit?: string
  className?: string
}) {
  // The split relies on `TAGS` having one capturing group: the captured commands then land at the
  // odd places, between the plain texts at the even ones.
  const { label, color } = parseModifierColorFromName(name)
  return (
    <span className={className}>
      {color && (
        <span
          aria-hidden
          className="mr-2 inline-block size-3.5 rounded-full border border-line align-[-0.1em]"
          style={{ background: color }}
        />
      )}
      {label.split(TAGS).map((part, index) =>
        index % 2 === 1 ? (
          <span key={index} className="text-note font-normal text-soft">
            {part}
          </span>
        ) : (
          part
        ),
      )}
      {unit}
    </span>
  )
}
