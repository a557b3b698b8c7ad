import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { Switch } from '@/ui/fields/Toggles'
import type { RideAmount, RideCap } from '../priceRecords'
import { COMMISSION, DOLLARS, PriceFields } from './priceLayout'
import { type CapMode, type UnitValues, type Vehicle, VEHICLES } from './rideValues'

const CAP_MODES: { value: CapMode; label: string }[] = [
  { value: 'inherit', label: 'Heredar' },
  { value: 'none', label: 'Sin tope (null)' },
  { value: 'value', label: 'Valor' },
]

/** What one kind of vehicle has of its own; all else it inherits. */
export function VehiclePrices({
  vehicle,
  onChooseVehicle,
  unit,
  onChange,
}: {
  vehicle: Vehicle
  onChooseVehicle: (vehicle: Vehicle) => void
  unit: UnitValues
  onChange: (change: Partial<UnitValues>) => void
}) {
  const { isOn } = unit
  const amount = (name: RideAmount) => ({
    ...DOLLARS,
    placeholder: '(hereda)',
    value: unit[name],
    onChange: (value: string) => onChange({ [name]: value }),
  })
  const cap = (name: RideCap) => ({
    value: unit[name],
    onChange: (value: UnitValues[RideCap]) => onChange({ [name]: value }),
  })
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
        />
        <Switch
          label={isOn ? 'Unidad activada' : 'Unidad desactivada'}
          checked={isOn}
          onChange={(next) => onChange({ isOn: next })}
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
        <CapField label="Max fee (USD)" {...cap('max_fee_usdt')} />
        <CapField label="Comisión máxima (USD)" {...cap('platform_commission_max_usdt')} />
      </div>
    </section>
  )
}

const CapField = ({
  label,
  value,
  onChange,
}: {
  label: string
  value: UnitValues[RideCap]
  onChange: (value: UnitValues[RideCap]) => void
}) => (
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
)
