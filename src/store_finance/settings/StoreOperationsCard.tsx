/*
 * Edits how a store operates: its currencies, tables, messaging and staff commissions. Every input
 * is bound to the shared settings form by a field name, and the checkbox groups turn a list in
 * that form into ticks and back. The commission fields are generated from the paid roles, so their
 * names match those that the settings values use.
 */
import type { ReactNode } from 'react'
import { SupportLink } from '@/core/links/SupportLink'
import type { Store } from '@/store/records'
import { isRestaurant } from '@/store/storeTraits'
import { NumberField } from '@/ui/fields/NumberField'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { TitledCard } from '@/ui/TitledCard'
import { commissionOf, PAID_ROLES, paidRoles } from './settingsValues'
import type { SettingsCardProps } from './useSettingsForm'

/**
 * The keys are the values put into the list, and their order here sets the order of the
 * checkboxes, not that of the prices.
 */
const CURRENCIES = { usdt: 'USD / USDT', ves: 'Bolívares (Bs)', fires: 'Fuegos' }

/**
 * The owner can be notified but has no commission field, so the role is added here and not to
 * PAID_ROLES.
 */
const ROLES = { owner: 'Dueño', ...PAID_ROLES }

/**
 * The aria-label names the group for screen readers, as the heading isn't linked to it.
 */
const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <div role="group" aria-label={title} className="grid gap-2 border-t border-line pt-4">
    <h4 className="font-semibold">{title}</h4>
    {children}
  </div>
)

/** Checkboxes whose values are kept in the order in which they were ticked. */
function Ticks({
  labels,
  value,
  onChange,
  error,
}: {
  labels: Record<string, string>
  /**
   * The order carries meaning. Ticking ves and then usdt gives ['ves', 'usdt']; unticking ves and
   * ticking it again gives ['usdt', 'ves'].
   */
  value: string[]
  /**
   * Gets a new array each time; the one in value is never changed in place.
   */
  onChange: (value: string[]) => void
  /**
   * Null means no error. The error belongs to the group as a whole, so it marks all its checkboxes
   * invalid and is written once below them.
   */
  error: string | null
}) {
  // A value without a label gets no checkbox but stays in the list, since unticking removes only
  // the key of that checkbox.
  return (
    <div className="grid grid-cols-2 gap-x-4">
      {Object.entries(labels).map(([key, label]) => (
        <Checkbox
          key={key}
          label={label}
          checked={value.includes(key)}
          isInvalid={error !== null}
          onChange={(isOn) => onChange(isOn ? [...value, key] : value.filter((one) => one !== key))}
        />
      ))}
      {error && (
        <p role="alert" className="col-span-2 text-note text-bad">
          {error}
        </p>
      )}
    </div>
  )
}

/**
 * The note on tables compares the typed number with the type of the stored store, so it appears as
 * soon as a store that isn't a restaurant gets a number above 0.
 */
export function StoreOperationsCard({ store, form }: SettingsCardProps & { store: Store }) {
  // Unticking all roles doesn't mean that nobody is notified: settingsUpdateOf passes the list
  // through notifiedRolesOf, which fills an empty one with its default roles.
  return (
    <TitledCard title="Operación y mensajería">
      <Group title="Monedas visibles en catálogo">
        <Ticks labels={CURRENCIES} {...form.field('currencies')} />
        <p className="text-note text-faint">
          Selecciona una o varias monedas. Los precios se mostrarán en el orden seleccionado.
        </p>
        <p className="text-note text-soft">
          Tus clientes solo pueden pagar en las monedas marcadas.
        </p>
      </Group>
      <NumberField
        label="Número de mesas (modo restaurante)"
        hint="0 desactiva el modo restaurante en el POS."
        className="border-t border-line pt-4"
        {...form.field('tablesCount')}
      />
      {form.values.tablesCount > 0 && !isRestaurant(store) && (
        <p className="text-note text-coin">
          Solo salen en una tienda de tipo Restaurante. Para cambiar el tipo de la tuya, escribe a
          la <SupportLink>administración de la plataforma</SupportLink>.
        </p>
      )}
      <Group title="Mensajería de tienda">
        <Checkbox label="Activar mensajería para esta tienda" {...form.toggle('isMessagingOn')} />
        <p className="text-note text-soft">
          ¿Quién debe ser notificado cuando un cliente escribe a la tienda?
        </p>
        <Ticks labels={ROLES} {...form.field('notifiedRoles')} />
      </Group>
      <Group title="Comisiones de Ventas para Staff (%)">
        <div className="grid grid-cols-2 gap-3 @sm:grid-cols-3">
          <TextField
            label="Por defecto:"
            inputMode="decimal"
            {...form.field('defaultCommission')}
          />
          <p className="col-span-full text-note text-soft">
            Comisión específica por rol (dejar vacío para usar defecto):
          </p>
          {paidRoles.map((role) => (
            <TextField
              key={role}
              label={`${PAID_ROLES[role]}:`}
              placeholder="Hereda"
              inputMode="decimal"
              {...form.field(commissionOf(role))}
            />
          ))}
        </div>
      </Group>
    </TitledCard>
  )
}
