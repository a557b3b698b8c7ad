/*
 * Holds the choices and starting values of a gift sent by staff, and puts such a gift into words.
 * The form keeps the whole receiver instead of an id, which lets textOf name the user.
 */
import { countOf, formatShortAmount } from '@/core/format'
import type { DirectGift, GiftRecipient } from '../giftRecords'

/**
 * `label` stands in the choice, while `to` continues the sentence that textOf builds. For 'single'
 * the username takes that place.
 */
export const RECEIVERS = [
  { value: 'single', label: 'Usuario Específico', to: '' },
  { value: 'all', label: 'Todos los Usuarios', to: 'todos los usuarios' },
  { value: 'first_time', label: 'Primera Vez', to: 'los usuarios de primera vez' },
  {
    value: 'inactive',
    label: 'Usuarios Inactivos (7 días)',
    to: 'los usuarios inactivos (7 días)',
  },
  { value: 'low_balance', label: 'Saldo Bajo', to: 'los usuarios con saldo bajo' },
  {
    value: 'existing_users',
    label: 'Solo Usuarios Existentes',
    to: 'los usuarios que ya existen',
  },
]

export type GiftValues = Omit<DirectGift, 'target_user_id'> & { receiver: GiftRecipient | null }

export const EMPTY: GiftValues = {
  target_type: 'single',
  target_segment: {},
  receiver: null,
  message: '',
  coins_amount: 0,
  fires_amount: 0,
  expires_hours: 48,
  auto_send: false,
}

/** "10 🔥 a todos los usuarios, acreditados al momento"; "" while the receiver or the amount is missing. */
export function textOf(gift: GiftValues): string {
  const { coins_amount: coins, fires_amount: fires, target_type, receiver } = gift
  // An amount of 0 leaves false behind, which the filter drops, so " y " joins only what is really
  // given.
  const amounts = [
    coins > 0 && `${formatShortAmount(coins)} 🪙`,
    fires > 0 && `${formatShortAmount(fires)} 🔥`,
  ].filter(Boolean)
  const to =
    target_type === 'single'
      ? receiver?.username
      : RECEIVERS.find(({ value }) => value === target_type)?.to
  // A target_type that isn't in RECEIVERS also ends here, as find yields nothing.
  if (!to || amounts.length === 0) return ''
  const how = gift.auto_send
    ? 'acreditados al momento'
    : `para aceptar en ${countOf(gift.expires_hours, 'hora')}`
  return `${amounts.join(' y ')} a ${to}, ${how}`
}
