/*
 * Decides which store settings a caller may change, and tells the people behind the store what
 * changed. consoleSettingsIn picks the restricted fields out of a call, checks the caller's rights
 * and the values, and returns them without storing anything. checkTerms holds the value rules by
 * themselves, so that they also serve for a new store. tellNewTerms belongs after the change: it
 * compares the store with its earlier state and sends messages only about real differences.
 */
import type { Request } from 'express'
import type { StoreAdminSettings } from '@/admin/storeRecords'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import type { Store } from '@/store/records'
import { takesOrders } from '@/store/storeTraits'
import { neighbourOf } from '../market/garageSeed.ts'
import type { Backend } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { isListed, ownersOf } from '../server/stores.ts'
import type { StoredStore, StoredUser } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'
import { tellOwners } from '../store/tellOwners.ts'

/**
 * These need mavoOf besides adminOf. They are spread into CONSOLE_FIELDS, so a field added here is
 * restricted in both ways.
 */
const OWNERS_FIELDS = [
  'subscription_status',
  'subscription_next_due_date',
  'subscription_grace_period_days',
  'subscription_notify_days_before',
] as const

/**
 * A field that isn't listed here is neither refused nor returned by consoleSettingsIn: a call with
 * public_info alone gives an empty object, without any check of the caller.
 */
const CONSOLE_FIELDS = [
  'name',
  'description',
  'is_hidden',
  'store_type',
  'commission_percentage',
  'allowed_currencies',
  'level',
  'contact_phone',
  'contact_email',
  'website_url',
  'operating_hours',
  ...OWNERS_FIELDS,
] as const

/** Refuses impossible terms for a store. */
export function checkTerms(terms: Partial<StoreAdminSettings>): void {
  // The defaults let a partial change pass: a call that only sends a name is checked as level 3
  // with commission 0. They are used for the check alone and are never stored.
  const { level = 3, commission_percentage: commission = 0, allowed_currencies: allowed } = terms
  if (![1, 2, 3].includes(level)) refuse(400, 'El nivel va de 1 a 3')
  // The range is negated as a whole so that NaN is refused too. Both comparisons are false for
  // NaN, so a test for below 0 or above 100 would let it through.
  if (!(commission >= 0 && commission <= 100)) refuse(400, 'La comisión va de 0 a 100 %')
  if (allowed && (!Array.isArray(allowed) || allowed.length === 0)) {
    refuse(400, 'La tienda necesita al menos una moneda')
  }
}

/** The settings in a call that only the platform may change. Refuses them from anybody but administrators. */
export function consoleSettingsIn(backend: Backend, req: Request<{ id: string }>): Partial<Store> {
  const body = req.body as Partial<StoreAdminSettings>
  // Only undefined means that a field wasn't sent. A null counts as sent, needs the same rights
  // and is returned with the rest.
  const sent = CONSOLE_FIELDS.filter((field) => body[field] !== undefined)
  if (sent.length === 0) return {}
  const admin = backend.adminOf(req)
  const { id, commission_percentage: share } = backend.storeOf(req.params.id)
  // Sending the current share again isn't a change. With 4 stored, an administrator who owns the
  // store may send 4 along with a new level, but 0 is refused.
  const isNewShare = toNumber(body.commission_percentage, null) !== toNumber(share)
  // Administrators can't set their own store's commission. The platform's owner can, as it is theirs.
  const isTheirs = ownersOf(backend.world, id).includes(admin.id) && !admin.roles.includes('mavo')
  if (sent.includes('commission_percentage') && isNewShare && isTheirs) {
    refuse(409, 'Otra persona debe decidir la comisión de tu tienda')
  }
  // One subscription field is enough to need this right for the whole call: nothing is returned
  // until each check has passed, so a mixed call isn't applied in part.
  if (OWNERS_FIELDS.some((field) => sent.includes(field))) backend.mavoOf(req)
  checkTerms(body)
  return Object.fromEntries(sent.map((field) => [field, body[field]]))
}

/** Tells a neighbour that their garage sale was hidden or shown again: they see it nowhere else. */
function tellNeighbour(
  backend: Backend,
  neighbour: StoredUser,
  store: StoredStore,
  before: StoredStore,
): void {
  // Other edits to a garage sale, such as a new description, end here without a message.
  if (isListed(store) === isListed(before)) return
  const told = isListed(store)
    ? { title: 'Tu venta de garaje se ve otra vez', content: 'Tus vecinos ven lo que publicaste.' }
    : {
        title: 'La plataforma ocultó tu venta de garaje',
        content: 'Tus vecinos no ven lo que publicaste. Si es un error, escribe a soporte.',
      }
  deliver(backend, neighbour.id, {
    ...told,
    replaces: `listed:${store.id}`,
    category: 'commerce',
    message_type: 'venta de garaje',
    metadata: { url: paths.garageSales },
  })
}

/** Tells a store's owners of new terms that cost them money or customers. */
export function tellNewTerms(backend: Backend, store: StoredStore, before: StoredStore): void {
  // The earlier state must be a separate copy. If both arguments were the same object, no
  // comparison below would find a difference. A garage sale takes its own path, without messages
  // about commission or orders.
  const neighbour = neighbourOf(backend.world, store)
  if (neighbour) return tellNeighbour(backend, neighbour, store, before)
  const { name } = store
  const tell = (about: 'share' | 'listed' | 'open', title: string, content: string) =>
    tellOwners(backend, store, { title, content, replaces: `${about}:${store.id}` })
  const share = toNumber(store.commission_percentage)
  const old = toNumber(before.commission_percentage)
  if (share !== old) {
    tell(
      'share',
      `Cambió la comisión de ${name}`,
      `Es ahora del ${formatShortAmount(share)}% de cada venta. Antes era del ${formatShortAmount(old)}%.`,
    )
  }
  if (store.is_hidden && !before.is_hidden) {
    tell(
      'listed',
      `La plataforma ocultó ${name}`,
      'Los clientes no la encuentran en el Market. Si es un error, escribe a soporte.',
    )
  }
  if (before.is_hidden && !store.is_hidden) {
    const content = 'Los clientes la encuentran de nuevo en el Market.'
    tell('listed', `${name} se ve otra vez`, content)
  }
  // What counts is the result of takesOrders, not one field, so an edit that leaves it as it was
  // says nothing. This condition and the next one can't both hold.
  if (takesOrders(before) && !takesOrders(store)) {
    tell(
      'open',
      `${name} está inactiva`,
      'No recibe pedidos. Actívala en el panel de tu tienda, con «Pagar suscripción». Si es un error, escribe a soporte.',
    )
  }
  if (takesOrders(store) && !takesOrders(before)) {
    tell('open', `${name} está activa otra vez`, 'Ya recibe pedidos de nuevo.')
  }
}
