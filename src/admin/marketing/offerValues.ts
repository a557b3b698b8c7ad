/*
 * Holds the form's empty values and turns filled ones into the record that is sent.
 */
import { toNumber } from '@/core/numbers'
import type { NewMavoOffer } from '../offerRecords'

/**
 * Apart from "store", each value is also the path that the offer opens, so renaming one changes
 * the link as well as the option.
 */
export const DESTINATIONS = [
  { value: 'store', label: 'Tienda' },
  { value: 'lobby', label: 'Lobby' },
  { value: 'profile', label: 'Perfil' },
  { value: 'games', label: 'Juegos' },
  { value: 'market', label: 'Market' },
] as const

/** The fields that are emptied after each offer; the next one keeps the others. */
export const EMPTY_TEXTS = {
  title: '',
  body: '',
  quantity: '1',
  priority: '0',
  hero_image_url: '',
  lobby_image_url: '',
}

export const EMPTY_OFFER = {
  ...EMPTY_TEXTS,
  product_id: '',
  destination: 'store' as (typeof DESTINATIONS)[number]['value'],
  store_slug: '',
  is_active: true,
}

export type OfferValues = typeof EMPTY_OFFER

/**
 * Gives "/games" for "games", and "/store/abc" for a store with the slug "abc". A store
 * destination without a slug gives null.
 */
const targetOf = ({ destination, store_slug }: OfferValues) => {
  if (destination !== 'store') return `/${destination}`
  return store_slug ? `/store/${store_slug}` : null
}

/**
 * Blank texts and absent pictures are sent as null. A quantity that reads as 0 becomes 1, while a
 * priority of 0 is kept.
 */
export const newOfferOf = (values: OfferValues): NewMavoOffer => ({
  title: values.title.trim(),
  body: values.body.trim() || null,
  product_id: values.product_id.trim(),
  quantity: toNumber(values.quantity) || 1,
  priority: toNumber(values.priority),
  is_active: values.is_active,
  hero_image_url: values.hero_image_url || null,
  lobby_image_url: values.lobby_image_url || null,
  target_path: targetOf(values),
})
