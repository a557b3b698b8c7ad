/*
 * Edits the prices that one kind of vehicle has of its own, inside the larger ride prices form. It
 * keeps no state: values are read from the form's units, and each edit writes a new units object
 * back. Plain amounts inherit when left empty, while the two caps need a mode, since an empty
 * field couldn't tell inheriting from having no cap. Errors are looked up by paths such as
 * units.moto.max_fee_usdt, and limitTexts uses the same paths for its keys.
 */
import { formatShortAmount } from '@/core/format'
import type { FormOf } from '@/core/writes/useForm'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { Switch } from '@/ui/fields/Toggles'
import { RIDE_AMOUNTS, RIDE_CAPS, type RideAmount, type RideCap } from '../priceRecords'
import { labelIn } from '../shared/useStoredForm'
import { COMMISSION, DOLLARS, PriceFields } from './priceLayout'
import {
  type CapMode,
  type RideValues,
  type UnitValues,
  type Vehicle,
  VEHICLES,
} from './rideValues'

/**
 * Three separate states: take the general cap, have no cap at all, or use an amount of the
 * vehicle's own.
 */
const CAP_MODES: { value: CapMode; label: string }[] = [
  { value: 'inherit', label: 'Heredar' },
  { value: 'none', label: 'Sin tope (null)' },
  { value: 'value', label: 'Valor' },
]

/**
 * The amount counts only in the value mode. A cap with mode none and a leftover amount of 5 is
 * described as "Sin tope (null)", not as 5.
 */
const limitText = ({ mode, amount }: UnitValues[RideCap]) =>
  mode === 'value' ? formatShortAmount(amount) : labelIn(CAP_MODES)(mode)

/** The texts for each vehicle's limits. */
export const limitTexts = Object.fromEntries(
  VEHICLES.flatMap(({ value }) => RIDE_CAPS.map((cap) => [`units.${value}.${cap}`, limitText])),
) as Record<`units.${Vehicle}.${RideCap}`, typeof limitText>

/** The prices of one kind of vehicle. Fields left empty take the general price. */
export function VehiclePrices({
  form,
  vehicle,
  onChooseVehicle,
}: {
  form: FormOf<RideValues>
  vehicle: Vehicle
  onChooseVehicle: (vehicle: Vehicle) => void
}) {
  const { units } = form.values
  const unit = units[vehicle]
  // Copies the other vehicles and this one's other fields, so that one edit doesn't wipe them. It
  // starts from the values of the current render, so two calls in the same event would lose the
  // first: put joint changes into one call.
  const change = (changed: Partial<UnitValues>) =>
    form.set({ units: { ...units, [vehicle]: { ...unit, ...changed } } })
  // Ties a field to its value, its change and its error by a single name. The type parameter keeps
  // them matched, so an amount's field takes text while a cap's takes its mode and amount
  // together.
  const fieldOf = <Name extends RideAmount | RideCap>(name: Name) => ({
    value: unit[name],
    onChange: (value: UnitValues[Name]) => change({ [name]: value }),
    error: form.errorOf(`units.${vehicle}.${name}`),
  })
  // The spread order matters, as later props win. The commission rate relies on this: it spreads
  // COMMISSION after these dollar settings and then unsets the sign, because it is a rate and not
  // a sum of money.
  const amount = (name: RideAmount) => ({ ...DOLLARS, placeholder: '(hereda)', ...fieldOf(name) })
  // A vehicle with an error whose fields aren't shown, for example after a colleague's change.
  const hidden = VEHICLES.find(
    ({ value }) =>
      value !== vehicle &&
      [...RIDE_AMOUNTS, ...RIDE_CAPS].some((name) => form.errorOf(`units.${value}.${name}`)),
  )
  // An error on a vehicle that isn't selected has no visible field of its own, so it is reported
  // on the vehicle selector, which names the vehicle to open. Only the first such vehicle is named
  // at a time.
  return (
    <section
      aria-label="Unidades por tipo"
      className="grid gap-4 rounded-field border border-line p-4"
    >
      <div>
        <h3 className="font-semibold">Unidades por tipo</h3>
        <p className="text-note wrap-anywhere text-soft">
          Se guarda en <code>transport_pricing_config.vehicle_pricing</code>. Valores vacíos heredan
          la configuración global.
        </p>
      </div>
      <div className="grid items-end gap-x-6 gap-y-3 sm:grid-cols-2">
        <SelectField
          label="Tipo de vehículo"
          options={VEHICLES}
          value={vehicle}
          onChange={onChooseVehicle}
          error={hidden && `Otra persona cambió también los precios de ${hidden.label}. Revísalos.`}
        />
        <Switch
          label={unit.isOn ? 'Unidad activada' : 'Unidad desactivada'}
          checked={unit.isOn}
          onChange={(isOn) => change({ isOn })}
        />
      </div>
      <PriceFields>
        <MoneyField label="Base fee (USD)" {...amount('base_fee_usdt')} />
        <MoneyField label="Per km (USD)" {...amount('per_km_usdt')} />
        <MoneyField label="Per min (USD)" {...amount('per_min_usdt')} />
        <MoneyField label="Min fee (USD)" {...amount('min_fee_usdt')} />
        <MoneyField
          label="Comisión %"
          {...amount('platform_commission_rate')}
          {...COMMISSION}
          sign={undefined}
        />
        <MoneyField label="Comisión fija (USD)" {...amount('platform_commission_fixed_usdt')} />
        <MoneyField label="Comisión mínima (USD)" {...amount('platform_commission_min_usdt')} />
      </PriceFields>
      <div className="grid gap-3 sm:grid-cols-2">
        <CapField label="Max fee (USD)" {...fieldOf('max_fee_usdt')} />
        <CapField label="Comisión máxima (USD)" {...fieldOf('platform_commission_max_usdt')} />
      </div>
    </section>
  )
}

/**
 * A cap's mode and its amount, edited as one value. Both inputs spread the old value and replace
 * just their own part, so an amount of 5 survives a switch to no cap and is back when the value
 * mode is chosen again. Meanwhile the amount field is disabled and looks empty, so the kept number
 * isn't mistaken for one in force.
 */
const CapField = ({
  label,
  value,
  onChange,
  error,
}: {
  label: string
  value: UnitValues[RideCap]
  onChange: (value: UnitValues[RideCap]) => void
  /**
   * Shown once below both inputs, as the error concerns the pair and not either one alone.
   */
  error: string | null
}) => (
  <div>
    <div className="grid grid-cols-[minmax(0,3fr)_minmax(0,2fr)] items-end gap-2">
      <SelectField
        label={label}
        options={CAP_MODES}
        value={value.mode}
        onChange={(mode) => onChange({ ...value, mode })}
      />
      <MoneyField
        {...DOLLARS}
        label={`${label}: valor`}
        isLabelHidden
        disabled={value.mode !== 'value'}
        value={value.mode === 'value' ? value.amount : ''}
        onChange={(amount) => onChange({ ...value, amount })}
      />
    </div>
    {error && (
      <p role="alert" className="mt-1.5 text-note text-bad">
        {error}
      </p>
    )}
  </div>
)
