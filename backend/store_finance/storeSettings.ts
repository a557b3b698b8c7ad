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

/** Whether only the marketing plan changes, which all staff with the dashboard may write. */
const isPlan = ({ settings_patch = {}, ...others }: StoreSettingsUpdate) =>
  Object.keys({ ...settings_patch, ...others }).join() === 'marketing_plan'

const accountIn = ({ settings }: Store, id: PaymentMethodId) =>
  settings?.payment_methods?.[id]?.instructions?.trim() ?? ''

const changedAccounts = (store: Store, before: Store) =>
  PAYMENT_METHODS.filter(({ id }) => accountIn(store, id) !== accountIn(before, id))

const oldAccount = (store: Store, method: PaymentMethodId) => `old-account:${store.id}:${method}`

/**
 * Tells an owner which of their other stores still have the account that they have just changed in
 * this one. Each message ends when its account is changed there, or restored here.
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

/** Tells a store's owners when somebody changes the accounts that customers pay to: it could be a fraud. */
function tellNewAccounts(backend: Backend, store: Store, before: Store, by: StoredUser): void {
  const changed = changedAccounts(store, before)
  if (changed.length === 0) return
  // An unread message about the same accounts ends, as its accounts no longer hold.
  const waiting = `new-account:${store.id}:${changed.map(({ id }) => id).join()}`
  const [unread] = callsTo(backend.world, waiting)
  noteSettled(backend, waiting)
  // So does the message that shows a new owner the former owner's accounts.
  noteSettled(backend, owning(store, by.id), by.id)
  const accountsOf = (one: Store) =>
    changed.map(({ id, label }) => `• ${label}: ${accountIn(one, id) || 'sin datos'}`)
  const now = accountsOf(store)
  // The message lists all accounts since the last one that was read, as customers may have paid to
  // any of them.
  const earlier = new Set([...(unread?.earlier_accounts ?? []), ...accountsOf(before)])
  const earlier_accounts = [...earlier].filter((account) => !now.includes(account))
  const news = {
    title: `Cambió a dónde pagan los clientes de ${store.name}`,
    content: [
      `Lo cambió ${by.display_name || by.username}. Ahora pagan así:`,
      ...now,
      // The old accounts are kept nowhere else.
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

/** A store's look, settings and PIN. */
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
      // The small cover is made from the large one.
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
