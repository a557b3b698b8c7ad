import { apiPath, http } from '@/core/net/http'
import { decimalOf } from '@/core/typedNumbers'
import { askedBy } from '@/options/whatOptionsAsk'
import type { AppointmentStaff } from '@/store/people/appointmentRecords'
import type { Store } from '@/store/records'
import { idAfter, type ModifierGroup, type ModifierOption, newGroup } from './modifierGroups'
import { canBeBooked, type ProductDraft } from './productDraft'

const HOUR = 'Elegir horario #calendario'

const asksForHour = (option: ModifierOption) => askedBy(option, []).isCalendar

function withHour(groups: ModifierGroup[]): ModifierGroup[] {
  if (groups.some(({ options }) => options.some(asksForHour))) return groups
  const group = newGroup(idAfter(groups))
  const options = group.options.map((one) => ({ ...one, name: HOUR }))
  return [...groups, { ...group, groupName: 'Cita', options }]
}

/** Whether an option was added by the calendar, and not changed or priced by the owner. */
const isOfCalendar = ({ name, priceAdjustmentUsdt, priceAdjustmentFires }: ModifierOption) =>
  name.trim() === HOUR && !decimalOf(priceAdjustmentUsdt) && !decimalOf(priceAdjustmentFires)

const withoutHour = (groups: ModifierGroup[]): ModifierGroup[] =>
  groups.flatMap((group) => {
    const options = group.options.filter((option) => !isOfCalendar(option))
    if (options.length === group.options.length) return group
    return options.length > 0 ? { ...group, options } : []
  })

/** Switches a service's calendar on or off, and with it the option that asks buyers for an hour. */
export function calendarSet(
  { groups, has_modifiers }: Pick<ProductDraft, 'groups' | 'has_modifiers'>,
  has_calendar: boolean,
) {
  const next = has_calendar ? withHour(groups) : withoutHour(groups)
  return {
    has_calendar,
    groups: next,
    has_modifiers: has_calendar || (has_modifiers && next.length > 0),
    isModifiersDirty: true,
  }
}

/** Changes the kind of an item. The calendar is kept, in case the owner returns to a service. */
export const kindSet = (
  draft: ProductDraft,
  product_type: ProductDraft['product_type'],
  store: Store,
): Partial<ProductDraft> => ({
  product_type,
  ...(draft.has_calendar && {
    ...calendarSet(draft, canBeBooked({ ...draft, product_type }, store)),
    has_calendar: true,
  }),
})

/**
 * The option that asks for an hour, for a service whose calendar was switched on before such options were
 * added. Without staff who take appointments the service stays as it is: nobody could choose an hour.
 */
export async function hourMissingIn(
  draft: ProductDraft,
  store: Store,
): Promise<Partial<ProductDraft>> {
  if (!draft.has_calendar || !canBeBooked(draft, store)) return {}
  const asking = calendarSet(draft, true)
  if (draft.has_modifiers && asking.groups === draft.groups) return {}
  // Options that are switched off would be switched on with it, and buyers charged for them.
  if (!draft.has_modifiers && withoutHour(draft.groups).length > 0) return {}
  const path = apiPath`/api/store/${store.id}/appointments/public-staff`
  const staff = await http.get<AppointmentStaff[] | undefined>(path).catch(() => [])
  return staff?.length ? asking : {}
}
