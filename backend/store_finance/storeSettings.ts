import { paths } from '@/core/links/paths'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { hasDashboardAccess, hasSettingsManage } from '@/store/people/staffRights'
import type { PaymentMethodId, Store, StoreSettingsUpdate } from '@/store/records'
import { consoleSettingsIn, tellNewTerms } from '../admin/storeSettings.ts'
import type { Backend, Family } from '../server/backend.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import { ownersOf } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { callsTo, deliver, noteSettled } from '../shell/inbox.ts'
import { placeWith, tellOfMove } from '../store/moveStore.ts'
import { owning, tellOwners } from '../store/tellOwners.ts'

type PinRequest = Partial<Record<'current_pin' | 'new_pin' | 'new_pin_confirm', string>>

function newPinOf({ new_pin = '', new_pin_confirm }: PinRequest): string {
  if (!/^\d{4,8}$/.test(new_pin)) return refuse(400, 'La clave debe tener de 4 a 8 dígitos')
  return new_pin === new_pin_confirm ? new_pin : refuse(400, 'Las claves no coinciden')
}

/** The marketing plan alone, which everybody at the dashboard may write. */
const isPlan = ({ settings_patch = {}, ...others }: StoreSettingsUpdate) =>
  Object.keys({ ...settings_patch, ...others }).join() === 'marketing_plan'

const accountIn = ({ settings }: Store, id: PaymentMethodId) =>
  settings?.payment_methods?.[id]?.instructions?.trim() ?? ''

const changedAccounts = (store: Store, before: Store) =>
  PAYMENT_METHODS.filter(({ id }) => accountIn(store, id) !== accountIn(before, id))

const oldAccount = (store: Store, method: PaymentMethodId) => `old-account:${store.id}:${method}`

/**
 * One account often stands in all stores of an owner: the customers of the others would pay the old one. Most
 * change it there right after, or put a slip right here; each has a message of its own, which ends then.
 */
function tellOfOtherStores(backend: Backend, store: Store, before: Store, by: StoredUser): void {
  const { world } = backend
  const others = world.stores.filter(
    (other) => other !== store && ownersOf(world, other.id).includes(by.id),
  )
  for (const { id, label } of changedAccounts(store, before)) {
    noteSettled(backend, oldAccount(store, id))
    const [old, now] = [accountIn(before, id), accountIn(store, id)]
    for (const other of others) {
      const theirs = accountIn(other, id)
      if (theirs === now) noteSettled(backend, oldAccount(other, id))
      if (!old || theirs !== old) continue
      deliver(backend, by.id, {
        title: `Los clientes de ${other.name} aún pagan a los datos de antes`,
        content: `• ${label}: ${theirs}\nLos cambiaste en ${store.name}. Si ya no valen, cámbialos también en «Configuración».`,
        category: 'commerce',
        message_type: 'tienda',
        metadata: { url: paths.dashboard(other.slug, 'settings') },
        replaces: oldAccount(other, id),
      })
    }
  }
}

/** Whoever may change the settings can have customers pay into an account of their own, and then leave. */
function tellNewAccounts(backend: Backend, store: Store, before: Store, by: StoredUser): void {
  const changed = changedAccounts(store, before)
  if (changed.length === 0) return
  // Whoever reads of a slip that was put right since would change it.
  const waiting = `new-account:${store.id}:${changed.map(({ id }) => id).join()}`
  const [unread] = callsTo(backend.world, waiting)
  noteSettled(backend, waiting)
  // A new owner who puts their own there would still be told of the seller's.
  noteSettled(backend, owning(store, by.id), by.id)
  const accountsOf = (one: Store) =>
    changed.map(({ id, label }) => `• ${label}: ${accountIn(one, id) || 'sin datos'}`)
  const now = accountsOf(store)
  // Beside the slip alone, somebody else's account would look like the owner's own, put right.
  const earlier = new Set([...(unread?.earlier_accounts ?? []), ...accountsOf(before)])
  const earlier_accounts = [...earlier].filter((account) => !now.includes(account))
  const news = {
    title: `Cambió a dónde pagan los clientes de ${store.name}`,
    content: [
      `Lo cambió ${by.display_name || by.username}. Ahora pagan así:`,
      ...now,
      // Nothing else keeps it, and a slip that is put right by now has cost somebody's payment.
      'Antes pagaban así:',
      ...earlier_accounts,
      'Si no lo acordaron, corrígelo en «Configuración».',
    ],
    metadata: { url: paths.dashboard(store.slug, 'settings') },
    waiting,
    earlier_accounts,
  }
  tellOwners(backend, store, news, [by])
}

/** What a store's owner sets up: its look, its settings and its PIN. */
export const storeSettings: Family = {
  routes(router, backend) {
    const { world } = backend

    router.patch('/store/:id/settings', (req, res) => {
      const update = req.body as StoreSettingsUpdate
      const right = isPlan(update) ? hasDashboardAccess : hasSettingsManage
      const editor = backend.staffOf(req, req.params.id, right)
      const store = backend.storeOf(req.params.id)
      const next: Partial<Store> = {
        ...consoleSettingsIn(backend, req),
        updated_at: new Date().toISOString(),
      }
      for (const field of ['logo_url', 'cover_url'] as const) {
        const picture = update[field]
        if (picture !== undefined) next[field] = picture && keepPicture(world, picture)
      }
      // The small cover was cut from the one before.
      if ('cover_url' in next && next.cover_url !== store.cover_url) next.cover_thumb_url = null
      for (const field of ['public_info', 'agent_prompt'] as const) {
        if (field in update) next[field] = update[field]
      }
      const before = { ...store }
      Object.assign(store, next, {
        settings: { ...store.settings, ...update.settings_patch },
        location: placeWith(store.location, update.location_patch),
      })
      res.json({ success: true })
      tellNewTerms(backend, store, before)
      tellNewAccounts(backend, store, before, editor)
      tellOfOtherStores(backend, store, before, editor)
      tellOfMove(backend, store, before.location, editor)
    })

    router.get('/store/:id/security/pin-status', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json({ has_pin: req.params.id in world.storePins })
    })

    router.post('/store/:id/security/pin/set', (req, res) => {
      backend.staffOf(req, req.params.id, hasSettingsManage)
      if (req.params.id in world.storePins) return refuse(409, 'La tienda ya tiene una clave')
      world.storePins[req.params.id] = newPinOf(req.body as PinRequest)
      res.json({ success: true })
    })

    router.post('/store/:id/security/pin/change', (req, res) => {
      backend.staffOf(req, req.params.id, hasSettingsManage)
      const request = req.body as PinRequest
      const pin = world.storePins[req.params.id] ?? refuse(400, 'La tienda aún no tiene una clave')
      if (request.current_pin !== pin) return refuse(400, 'La clave actual no es correcta')
      world.storePins[req.params.id] = newPinOf(request)
      res.json({ success: true })
    })
  },
}
