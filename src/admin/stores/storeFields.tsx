/*
 * Supplies the form parts that the dialogs for new and stored stores have in common. The parts
 * keep no values of their own: they read from the form they are given and write back through its
 * `set`, mostly by way of `fieldOf`. Franchises and places come from the console's shared lists,
 * so the parts that use them must also cope with a list that is still loading or lacks the stored
 * choice.
 */
import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { sameId, type WireId } from '@/core/wire'
import type { FormOf } from '@/core/writes/useForm'
import type { StoreKind } from '@/store/records'
import { Chip } from '@/ui/Chip'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { atHand, hasFailed, Loaded, type Read, Retry } from '@/ui/lists/Loaded'
import { useRowsInTurn } from '@/ui/lists/useRowsInTurn'
import { consoleLists } from '../queries'
import { labelIn } from '../shared/useStoredForm'
import { CURRENCIES, standsIn, type StoreValues, withPlace } from './storeValues'

/** A part of the form, for new and for stored stores. */
interface Part {
  /**
   * Asks for just these three members, so that a form with more values than `StoreValues`, like
   * that of the settings dialog, fits too.
   */
  form: Pick<FormOf<StoreValues>, 'values' | 'set' | 'errorOf'>
}

/**
 * The codes are what is stored and the labels are for reading. `choiceTexts` names changed values
 * from the same list.
 */
const KINDS: { value: StoreKind; label: string }[] = [
  { value: 'papeleria', label: 'Papelería' },
  { value: 'restaurante', label: 'Restaurante' },
  { value: 'joyeria', label: 'Joyería' },
  { value: 'estetica', label: 'Estética' },
  { value: 'minorista', label: 'Minorista' },
  { value: 'viajes', label: 'Viajes' },
  { value: 'otro', label: 'Otro' },
]

/**
 * The levels are text here, as values of a select are; the payload of a save has them as numbers.
 */
const LEVELS = [
  { value: '1', label: 'Nivel 1 - Sin wallet ni juegos' },
  { value: '2', label: 'Nivel 2 - Wallet, sin juegos' },
  { value: '3', label: 'Nivel 3 - Wallet y juegos' },
]

/** The texts for chosen values. */
export const choiceTexts = {
  store_type: labelIn(KINDS),
  level: labelIn(LEVELS),
  // Turns `['coins', 'ves']` into "COINS, VES".
  currencies: (codes: readonly string[]) => codes.join(', ').toUpperCase(),
}

/**
 * Binds one named value to the props that a field takes. The `Name` parameter ties `onChange` to
 * the type of that value, so a text field can't be bound to the list of currencies. `set` gets an
 * object with this one key, which leaves the other values alone.
 */
const fieldOf = <Name extends keyof StoreValues>(
  { values, set, errorOf }: Part['form'],
  name: Name,
) => ({
  value: values[name],
  onChange: (value: StoreValues[Name]) => set({ [name]: value }),
  error: errorOf(name),
})

/**
 * A fieldset with a legend, so that screen readers announce the title with the boxes inside it.
 * The error has the role `alert`, as it appears after the boxes are drawn.
 */
const Boxes = ({
  title,
  error,
  className,
  children,
}: {
  title: string
  error?: string | null
  className: string
  children: ReactNode
}) => (
  <fieldset className="min-w-0">
    <legend className="mb-0.5 text-note font-medium text-soft">{title}</legend>
    <div className={className}>{children}</div>
    {error && (
      <p role="alert" className="text-note text-bad">
        {error}
      </p>
    )}
  </fieldset>
)

export function KindField({ form }: Part) {
  // With a stored kind of "floristeria", `own` holds that one option, labelled with its code.
  // Without it the select would have no option for its value and couldn't show what is stored.
  const { value } = fieldOf(form, 'store_type')
  // A stored kind that isn't in the list is added, so that it can stay.
  const own = KINDS.some((kind) => kind.value === value) ? [] : [{ value, label: value }]
  return (
    <SelectField
      label="Tipo de tienda"
      options={[...KINDS, ...own]}
      // The kind decides which tabs the owner has, and can only be changed here.
      hint="Con citas por hora: Estética. Con viajes por cupos: Viajes. Con mesas y cocina: Restaurante."
      {...fieldOf(form, 'store_type')}
    />
  )
}

/** The platform's commission, and what people with this store may do. */
export const TermsFields = ({ form, hint }: Part & { hint?: string }) => (
  <div className="grid gap-3 sm:grid-cols-[10rem_minmax(0,1fr)]">
    <TextField
      label="Comisión plataforma (%)"
      inputMode="numeric"
      placeholder="0"
      {...fieldOf(form, 'commission')}
    />
    <SelectField label="Nivel de tienda" options={LEVELS} {...fieldOf(form, 'level')} />
    {hint && <p className="-mt-1.5 text-note text-faint sm:col-span-2">{hint}</p>}
  </div>
)

/**
 * Ticks are held as a list of codes in the order in which they were made: with `['coins', 'ves']`,
 * ticking `fires` gives `['coins', 'ves', 'fires']`, and unticking `coins` then gives `['ves',
 * 'fires']`. The boxes themselves keep the order of `CURRENCIES`.
 */
export function CurrencyBoxes({ form, names }: Part & { names: Partial<Record<string, string>> }) {
  const { value, onChange, error } = fieldOf(form, 'currencies')
  return (
    <Boxes
      title="Monedas permitidas"
      error={error}
      className="grid grid-cols-2 gap-x-3 sm:grid-cols-4"
    >
      {CURRENCIES.map((code) => (
        <Checkbox
          key={code}
          label={names[code] ?? code.toUpperCase()}
          checked={value.includes(code)}
          onChange={(isOn) =>
            onChange(isOn ? [...value, code] : value.filter((other) => other !== code))
          }
        />
      ))}
    </Boxes>
  )
}

export function FranchiseField({ form }: Part) {
  // Empty until the list has loaded, which the lines below treat like a list without the store's
  // franchise.
  const { data: franchises = [] } = useQuery(consoleLists.franchises)
  const field = fieldOf(form, 'franchise')
  // No franchise counts as listed, as the placeholder stands for it. Any other value that isn't
  // found gets an option of its own, "Su franquicia", so the select doesn't seem empty while the
  // franchises load or if the stored one is gone from the list.
  const isListed = !field.value || franchises.some(({ id }) => sameId(id, field.value))
  const options = franchises.map(({ id, name }) => ({ value: String(id), label: name }))
  return (
    <SelectField
      label="Franquicia"
      placeholder="Sin franquicia"
      options={isListed ? options : [...options, { value: field.value, label: 'Su franquicia' }]}
      {...field}
    />
  )
}

const LoadingPlaces = () => <p className="text-soft">Cargando lugares…</p>

/**
 * Draws a box for each place, ticked from two sources: the stored links and the changes made in
 * this form. The form holds the changes as places added and removed, not as a full list, so a save
 * can work without knowing the stored links. A new store has no links, hence the default of an
 * empty read that is already at hand.
 */
export function PlaceBoxes({
  form,
  links = atHand([]),
}: Part & {
  /** The places to which the store belongs already. */
  links?: Read<readonly WireId[]>
}) {
  const places = useQuery(consoleLists.places)
  // The rows are handed on through `useRowsInTurn`, and `Loaded` below gets them in place of the
  // full data, with the loading and error state still taken from `places`.
  const drawn = useRowsInTurn(places.data)
  const { value, onChange } = fieldOf(form, 'places')
  // Separates a failed read from one still under way. While the links load, no boxes are drawn,
  // since they would look unticked for places the store is in. After a failure they are drawn with
  // an alert above them, so that places can still be added.
  const areUnread = hasFailed(links)
  return (
    <Boxes
      title="Lugares asignados"
      className="-mx-1 grid max-h-80 gap-x-1 overflow-y-auto overscroll-contain sm:grid-cols-2"
    >
      {areUnread && (
        <p role="alert" className="text-note text-coin sm:col-span-2">
          No pudimos leer en qué lugares está la tienda. Solo se agregarán los que marques.{' '}
          <Retry read={links} look="plain" />
        </p>
      )}
      <Loaded
        read={{ ...places, data: drawn }}
        failure="No pudimos cargar los lugares"
        skeleton={<LoadingPlaces />}
      >
        {(all) =>
          links.data || areUnread ? (
            all.map(({ id, name, place_type }) => (
              <Checkbox
                key={id}
                // Places out of sight are laid out only when they come near.
                className="px-1 [contain-intrinsic-height:auto_3rem] [content-visibility:auto]"
                label={name}
                hint={place_type?.toUpperCase()}
                checked={standsIn(id, links.data ?? [], value)}
                onChange={(isOn) => onChange(withPlace(value, id, isOn))}
              />
            ))
          ) : (
            <LoadingPlaces />
          )
        }
      </Loaded>
    </Boxes>
  )
}

/**
 * The names given to `fieldOf` must be keys of `StoreValues`, which the compiler checks. The
 * dialogs add their own section title around this part.
 */
export const ContactFields = ({ form }: Part) => (
  <>
    <div className="grid gap-3 sm:grid-cols-2">
      <TextField label="Teléfono de contacto" type="tel" {...fieldOf(form, 'contact_phone')} />
      <TextField label="Email de contacto" type="email" {...fieldOf(form, 'contact_email')} />
      <TextField label="Ciudad" {...fieldOf(form, 'city')} />
      <TextField label="Dirección" {...fieldOf(form, 'address')} />
    </div>
    <TextField label="Sitio web" inputMode="url" {...fieldOf(form, 'website_url')} />
    <TextField
      label="Horario de atención"
      placeholder="Ej: Lun-Vie 8:00-18:00, Sáb 9:00-14:00"
      {...fieldOf(form, 'hours')}
    />
  </>
)

/** A switch between two states, with a note on the current one. */
export const StateButton = ({
  label,
  note,
  state,
  isOn,
  onToggle,
}: {
  label: string
  note: string
  state: string
  isOn: boolean
  /**
   * The caller owns the state: a click changes `isOn`, `note` and `state` through the next render.
   * The label is repeated inside the button for screen readers, so that it reads "Ocultar tienda:
   * Visible" and not just the state.
   */
  onToggle: () => void
}) => (
  <div className="flex min-w-0 items-center gap-3">
    <p className="min-w-0 flex-1">
      {label}
      <span className="block text-note text-faint">{note}</span>
    </p>
    {/* No `aria-pressed`, as the button's text names the state. */}
    <Chip isChosen={isOn} aria-pressed={undefined} className="shrink-0" onClick={onToggle}>
      <span className="sr-only">{label}: </span>
      {state}
    </Chip>
  </div>
)
