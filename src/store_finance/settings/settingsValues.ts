/*
 * Translates between a stored store and the flat values that the settings form edits.
 * settingsValuesOf fills gaps with defaults, checkSettings judges the typed values, and
 * settingsUpdateOf builds the patch to send. The way back needs the store again, because it holds
 * settings that have no field and must not be lost.
 */
import { toNumber } from '@/core/numbers'
import type { FormErrors } from '@/core/writes/useForm'
import { PAYMENT_METHODS, paymentMethodsConfigOf } from '@/store/money/paymentMethods'
import type { PaymentMethodId, Store, StoreSettingsUpdate } from '@/store/records'
import { displayCurrenciesOf, notifiedRolesOf, tablesCountOf } from '@/store/storeTraits'
import { coordinatesInLink } from './linkCoordinates'

/**
 * Shows 2.5 as "2,5". A missing rate becomes an empty text, which in a role's field means that the
 * default applies.
 */
const percentText = (percent: unknown) => String(toNumber(percent, '')).replace('.', ',')
/**
 * Reads "2,5" as 2.5. An empty text gives 0 and a word gives NaN, so callers must deal with both.
 */
const percentIn = (text: string) => Number(text.replace(',', '.'))

/**
 * The keys are those of by_role in the stored commissions. A role added here gets a form field, a
 * check and a place in the update, as all three run over paidRoles.
 */
export const PAID_ROLES = {
  admin: 'Admin',
  manager: 'Manager',
  seller: 'Vendedor',
  marketing: 'Marketing',
  mesonero: 'Mesonero',
  delivery: 'Delivery',
}
type PaidRole = keyof typeof PAID_ROLES
export const paidRoles = Object.keys(PAID_ROLES) as PaidRole[]

/**
 * The const assertion keeps the exact name in the type, so a field name that doesn't exist is a
 * type error. The prefixes keep these names apart from the other fields in the flat form.
 */
export const commissionOf = (role: PaidRole) => `commission_${role}` as const
export const labelOf = (method: PaymentMethodId) => `label_${method}` as const
export const instructionsOf = (method: PaymentMethodId) => `instructions_${method}` as const

/** A store's values for the fields of the settings. */
export function settingsValuesOf({ settings, location, ...store }: Store) {
  // Settings may be absent altogether, so each read below has its own fallback.
  const commissions = settings?.seller_commissions
  const methods = paymentMethodsConfigOf(settings)
  return {
    headerLayout: settings?.header_layout || 'normal',
    logo: store.logo_url ?? '',
    cover: store.cover_url ?? '',
    currencies: displayCurrenciesOf(settings),
    tablesCount: tablesCountOf(settings),
    isMessagingOn: settings?.messaging?.enabled !== false,
    notifiedRoles: notifiedRolesOf(settings?.messaging?.notify_roles),
    defaultCommission: percentText(commissions?.default ?? 0),
    // One field for each, so that saving one leaves a colleague's change of another.
    ...(Object.fromEntries(
      paidRoles.map((role) => [commissionOf(role), percentText(commissions?.by_role?.[role])]),
    ) as Record<ReturnType<typeof commissionOf>, string>),
    ...(Object.fromEntries(
      PAYMENT_METHODS.flatMap(({ id }) => [
        [labelOf(id), methods[id].label],
        [instructionsOf(id), methods[id].instructions],
      ]),
    ) as Record<ReturnType<typeof labelOf | typeof instructionsOf>, string>),
    address: location?.address ?? '',
    mapLink: location?.maps_url || location?.google_maps_url || '',
    publicInfo: store.public_info ?? '',
    agentPrompt: store.agent_prompt ?? '',
  }
}

export type SettingsValues = ReturnType<typeof settingsValuesOf>

/**
 * Text that isn't a number falls back to -1 and is refused like a negative one. Empty text reads
 * as 0 and passes, which lets a role's field stay empty. False stands for no error.
 */
const percentError = (text: string) => toNumber(percentIn(text), -1) < 0 && 'Escribe un porcentaje'

export const checkSettings = (values: SettingsValues): FormErrors<SettingsValues> => ({
  currencies:
    values.currencies.length === 0 &&
    'Deja al menos una moneda: sin ninguna, la tienda no podría cobrar.',
  defaultCommission: percentError(values.defaultCommission),
  ...Object.fromEntries(
    paidRoles.map(commissionOf).map((field) => [field, percentError(values[field])]),
  ),
})

/**
 * An emptied text is sent as null rather than as an empty string.
 */
export const agentTextsOf = ({ publicInfo, agentPrompt }: SettingsValues) => ({
  public_info: publicInfo || null,
  agent_prompt: agentPrompt || null,
})

/** The update as it is sent. Values without a field are taken from the store. */
export function settingsUpdateOf(values: SettingsValues, store: Store): StoreSettingsUpdate {
  // A found point is written below under both pairs of names, lat and lng as well as latitude and
  // longitude. Null spreads to nothing, so the patch then has no coordinates.
  const point = coordinatesInLink(values.mapLink)
  const methods = paymentMethodsConfigOf(store.settings)
  const commissions = store.settings?.seller_commissions
  // A copy, so that the loop doesn't change the store that was passed in. Roles without a field
  // come along in it and are kept.
  const byRole = { ...commissions?.by_role }
  for (const role of paidRoles) {
    const text = values[commissionOf(role)]
    // Blank and zero differ: "0" is stored as a rate of 0, while a blank field removes the role's
    // entry so that the default applies.
    if (text.trim()) byRole[role] = percentIn(text)
    else delete byRole[role]
  }
  // Objects inside settings_patch replace the stored ones whole when the update is merged, so
  // seller_commissions spreads the stored one first. The empty by_user before it counts only if
  // the store has none.
  return {
    logo_url: values.logo || null,
    cover_url: values.cover || null,
    settings_patch: {
      header_layout: values.headerLayout,
      payment_methods: Object.fromEntries(
        PAYMENT_METHODS.map(({ id }) => {
          const [label, instructions] = [values[labelOf(id)], values[instructionsOf(id)]]
          // The typed label and instructions come last to win over the stored ones; the method's
          // other settings stay as they are.
          return [id, { ...methods[id], label, instructions }]
        }),
      ),
      catalog_display_currencies: values.currencies,
      seller_commissions: {
        by_user: {},
        ...commissions,
        default: percentIn(values.defaultCommission),
        by_role: byRole,
      },
      tables_count: values.tablesCount,
      messaging: {
        enabled: values.isMessagingOn,
        notify_roles: notifiedRolesOf(values.notifiedRoles),
      },
    },
    location_patch: {
      address: values.address || null,
      maps_url: values.mapLink || null,
      ...(point && { ...point, latitude: point.lat, longitude: point.lng }),
    },
    ...agentTextsOf(values),
  }
}
