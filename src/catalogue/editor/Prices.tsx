/*
 * Shows a product's two prices and, as a separate part, its switches, all bound to the same form
 * state. Prices works out its hints again on each render from the typed values and the rates, and
 * keeps nothing itself. Switches writes to that form too, so turning options on or off there can
 * change whether Prices calls an empty dollar price free.
 */
import { formatBs } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Checkbox } from '@/ui/fields/Toggles'
import { type Rates, worthOfFires } from '../products/priceTexts'
import type { ModifierOption } from './modifierGroups'
import type { ProductFormState } from './productDraft'

const hasPrice = ({ priceAdjustmentUsdt }: ModifierOption) => toNumber(priceAdjustmentUsdt) > 0

/**
 * An empty dollar price brings the warning only if no option has a price above 0; with options
 * switched off, their prices don't count, though the groups stay in the form.
 */
export function Prices({ form, dashboard: rates }: { form: ProductFormState; dashboard: Rates }) {
  const { price_usdt, price_fires, has_modifiers, groups } = form.values
  const worth = worthOfFires(price_fires, rates)
  // The price may come from the options alone, as with the sizes of a pizza.
  const isFree = !has_modifiers || !groups.some(({ options }) => options.some(hasPrice))
  return (
    <div className="grid grid-cols-2 gap-3">
      <MoneyField
        isCompact
        label="Precio USD"
        sign="$"
        hint={
          price_usdt === ''
            ? isFree && 'Sin precio se venderá a $0,00'
            : rates.vesPerUsdt && `≈${formatBs(toNumber(price_usdt) * rates.vesPerUsdt)}`
        }
        {...form.field('price_usdt')}
      />
      <MoneyField
        isCompact
        label="Precio Fires"
        sign="🔥"
        hint={worth && `${worth}. Solo vale en el QR de la caja.`}
        {...form.field('price_fires')}
      />
    </div>
  )
}

/**
 * Options use set instead of toggle because isModifiersDirty must change with them: without it,
 * updateOf would leave the groups out of the update.
 */
export const Switches = ({ form }: { form: ProductFormState }) => (
  <div className="grid grid-cols-2 gap-x-3">
    <Checkbox label="Visible en menú" {...form.toggle('is_menu_item')} />
    <Checkbox label="Visible" {...form.toggle('is_active')} />
    <Checkbox
      label="Usa modificadores"
      checked={form.values.has_modifiers}
      onChange={(has_modifiers) => form.set({ has_modifiers, isModifiersDirty: true })}
    />
    <Checkbox label="Acepta pagos en Fires" {...form.toggle('accepts_fires')} />
  </div>
)
