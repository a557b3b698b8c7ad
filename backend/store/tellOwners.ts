import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { dashboardAccessOf } from '@/store/dashboardAccess'
import { ALL_CURRENCIES } from '@/store/money/currencies'
import { paymentMethodOptions } from '@/store/money/paymentMethods'
import { isCancelled } from '@/store/orders/orderStatus'
import { jobName } from '@/store/people/jobs'
import type { Store } from '@/store/records'
import type { BackendCore } from '../server/backend.ts'
import { sumOf } from '../server/money.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { atTheDeskOf, employmentOf, ownersOf } from '../server/stores.ts'
import { fullNameOf, userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import {
  AN_HOUR,
  callsTo,
  deliver,
  markRead,
  type NewMessage,
  noteSettled,
} from '../shell/inbox.ts'
import { contactOf } from './sales.ts'
import { accountOf } from './storeMoney.ts'
import type { StoredStaff } from './stores.ts'
import { wayToWork } from './systemRoles.ts'
import { tellOfWaiting } from './tellSellers.ts'

/** Tells a store's owners of changes to its money or to the people who decide about it. */
export function tellOwners(
  backend: BackendCore,
  { id, slug }: Pick<Store, 'id' | 'slug'>,
  news: NewMessage & { metadata?: { url: string } },
  /** People who did it, or who get a message of their own. */
  except: readonly (StoredUser | undefined)[] = [],
): void {
  for (const owner of ownersOf(backend.world, id)) {
    if (except.some((one) => one?.id === owner)) continue
    deliver(backend, owner, {
      category: 'commerce',
      message_type: 'tienda',
      metadata: { url: paths.dashboard(slug) },
      ...news,
    })
  }
}

const jobNews = ({ id }: StoredStaff) => `job:${id}`

/**
 * Tells somebody their present job in a store. Earlier messages about it end, as they promise
 * something else.
 */
export function tellOfJob(backend: BackendCore, job: StoredStaff, news: NewMessage): void {
  deliver(backend, job.user_id, {
    category: 'commerce',
    message_type: 'tienda',
    replaces: jobNews(job),
    ...news,
  })
}

/** The Fires that somebody has asked to withdraw from the store's wallet, and that aren't paid yet. */
const waitingFiresOf = ({ redeems }: World, store: Store, userId: string) =>
  sumOf(
    redeems.filter(
      (one) =>
        one.status === 'pending' && one.user_id === userId && sameId(one.store?.id, store.id),
    ),
    ({ fires_amount }) => toNumber(fires_amount),
  )

const promised = ({ id }: Store, userId: string) => `promised:${id}:${userId}`

/** Ends the message about withdrawals still to be paid, once all of them are decided. */
export function notePromisesDecided(backend: BackendCore, store: Store, userId: string): void {
  if (waitingFiresOf(backend.world, store, userId) === 0)
    noteSettled(backend, promised(store, userId))
}

/**
 * Tells a store's owners of open withdrawals by somebody who no longer has a say over its wallet,
 * as after its sale.
 */
function tellOfPromisedFires(
  backend: BackendCore,
  store: Store,
  asker: StoredUser,
  except?: readonly StoredUser[],
): void {
  const { world } = backend
  const fires = waitingFiresOf(world, store, asker.id)
  const access = dashboardAccessOf(asker.roles, employmentOf(world, asker, store.id))
  if (fires === 0 || access.canOpenStoreWallet) return
  const news = {
    // "Aún" tells it from the first message of each request, which begins with "Salen": nothing is
    // paid twice.
    title: `Aún salen ${formatFires(fires)} de ${store.name}`,
    content: `Los pidió ${fullNameOf(asker)}, que ya no lleva la tienda, y aún no se pagan. Mira a dónde van en su billetera; si no lo acordaron, escribe a soporte.`,
    metadata: { url: paths.storeWallet(store.slug) },
    replaces: promised(store, asker.id),
    sayFor: AN_HOUR,
  }
  tellOwners(backend, store, news, except)
}

/** The name of the messages about a new owner: to the other owners, and to that person. */
export const owning = ({ id }: Pick<Store, 'id'>, userId: string) => `owner:${id}:${userId}`

/**
 * Shows a new owner the accounts to which customers pay. After a sale of the store they are still
 * the seller's.
 */
function tellOfAccounts(
  backend: BackendCore,
  { id, name, slug, settings }: Store,
  owner: StoredUser,
): void {
  const accounts = paymentMethodOptions(settings, ALL_CURRENCIES).flatMap(
    ({ label, instructions }) => (instructions ? `• ${label}: ${instructions}` : []),
  )
  if (accounts.length === 0) return
  deliver(backend, owner.id, {
    title: `A estas cuentas pagan los clientes de ${name}`,
    content: [...accounts, 'Si la tienda cambió de dueño, pon las tuyas en «Configuración».'].join(
      '\n',
    ),
    category: 'commerce',
    message_type: 'tienda',
    metadata: { url: paths.dashboard(slug, 'settings') },
    waiting: owning({ id }, owner.id),
  })
}

/**
 * Tells a store's other owners of a new one, who can withdraw its Fires. Tells the new owner which
 * accounts customers pay to, and which withdrawals are still due.
 */
function tellOfNewOwner(
  backend: BackendCore,
  store: Store,
  user: StoredUser,
  by?: StoredUser,
): void {
  const news = {
    title: `${store.name} tiene un dueño más`,
    content: `${fullNameOf(user)} ya decide sobre su personal y sus Fuegos. Si no lo acordaron, escribe a soporte.`,
    waiting: owning(store, user.id),
  }
  tellOwners(backend, store, news, [user, by])
  tellOfAccounts(backend, store, user)
  const { users } = backend.world
  const others = users.filter((one) => one !== user)
  for (const asker of others) tellOfPromisedFires(backend, store, asker, others)
}

/**
 * Ends the messages that lead somebody to pages they may no longer open. If they may again, they
 * get new ones.
 */
function endCalls(
  backend: BackendCore,
  userId: string,
  leadsThere: (url: string) => boolean,
): void {
  const calls = backend.world.inboxMessages.filter(
    ({ user_id, metadata }) => user_id === userId && leadsThere(metadata?.url ?? ''),
  )
  markRead(backend, calls)
  for (const message of calls) delete message.waiting
}

/** Tells a store's owners of somebody's new role, and that person of the orders that wait for them. */
export function tellOfRole(
  backend: BackendCore,
  store: Store,
  user: StoredUser,
  role: string,
  by?: StoredUser,
): void {
  // Earlier messages about this person's role end: it may only have been a mistake, now put right.
  for (const before of [owning, promised]) noteSettled(backend, before(store, user.id))
  if (role === 'owner') tellOfNewOwner(backend, store, user, by)
  else tellOfPromisedFires(backend, store, user)
  const desk = paths.dashboard(store.slug, 'orders')
  if (!atTheDeskOf(backend.world, store.id).includes(user.id)) {
    endCalls(backend, user.id, (url) => url === desk)
  }
  tellOfWaiting(backend, store.id, user.id)
}

/** A line for each coming appointment of a staff member, the next one first. */
export const clientsOf = (
  { appointments, orders }: World,
  { id }: Pick<StoredStaff, 'id'>,
): string[] =>
  appointments
    .filter(({ staff_id, start_at }) => staff_id === id && Date.parse(start_at) > Date.now())
    .toSorted((one, other) => Date.parse(one.start_at) - Date.parse(other.start_at))
    .flatMap(({ start_at, order_id }) => {
      const order = orders.find((one) => one.id === order_id)
      if (!order || isCancelled(order.status)) return []
      // With the customer's phone, as somebody has to call them.
      return `• ${storeMomentOf(start_at)}: ${contactOf(order) || 'Cliente'}`
    })

/**
 * Tells somebody their new role in a store. If they return to it, they also read which appointments
 * are theirs again: an earlier message had given them to others.
 */
export function tellOfNewRole(
  backend: BackendCore,
  { name }: Store,
  job: StoredStaff,
  { wasOff = false, role = jobName(job.role) } = {},
): void {
  const unread = callsTo(backend.world, jobNews(job), job.user_id)
  const isBack = wasOff || unread.some((one) => one.message_type === 'reserva_cambiada')
  const clients = isBack ? clientsOf(backend.world, job) : []
  const { text, url } = wayToWork(job.role)
  // A former owner must not read a lesser role as good news.
  const news = wasOff ? `Ya tienes acceso a ${name}` : `Tu rol en ${name} es ahora: ${role}`
  tellOfJob(backend, job, {
    title: clients.length > 0 ? `Vuelves a atender tus citas en ${name}` : news,
    content: [`Tu rol: ${role}. ${text}`, ...clients],
    ...(clients.length > 0 && { message_type: 'reserva_cambiada' }),
    metadata: { url },
  })
}

const leaving = ({ id }: StoredStaff) => `left:${id}`

/**
 * Tells a store's owners that somebody has left its staff: what they are still owed, their open
 * withdrawals, and the appointments that others have to take over.
 */
export function tellOfLeaving(backend: BackendCore, store: Store, job: StoredStaff): void {
  const { user_id } = job
  const { users, deliveryStaff } = backend.world
  const user = users.find(({ id }) => id === user_id)
  if (!user) return
  const inside = `${paths.store(store.slug)}/`
  const chat = paths.storeChat(store.slug)
  // Clients write to the store's chat, where others answer them now.
  endCalls(backend, user_id, (url) => url.startsWith(inside) || url === chat)
  noteSettled(backend, owning(store, user_id))
  const fires = waitingFiresOf(backend.world, store, user_id)
  const booked = clientsOf(backend.world, job)
  const share = accountOf(backend.world, store.id).owedToSellers[user.id] ?? 0
  const lines = [
    share > 0 &&
      `La tienda le debe ${formatFires(share)} de comisiones. Se pagan en su billetera, con «Pagar al personal».`,
    fires > 0 &&
      `Antes pidió retirar ${formatFires(fires)} de la tienda, y aún no se pagan. Mira a dónde van en su billetera; si no lo acordaron, escribe a soporte.`,
    booked.length > 0 && 'Estas citas eran con esa persona:',
    ...booked,
    user.roles.includes('transportista') &&
      deliveryStaff[store.id]?.includes(user.id) &&
      'Sigue entre los transportistas de la tienda, y cobra lo que entrega. Puedes quitarlo en «Delivery».',
    'Si entraste con tu cuenta en su teléfono, cambia tu contraseña: así se cierra allí.',
  ]
  const news = {
    title: `${fullNameOf(user)} ya no trabaja en ${store.name}`,
    content: lines,
    replaces: leaving(job),
  }
  tellOwners(backend, store, news, [user])
}

/** Tells a store's owners that somebody is back on its staff, and that their appointments are theirs again. */
export function tellOfComingBack(backend: BackendCore, store: Store, job: StoredStaff): void {
  const user = userIn(backend.world, job.user_id)
  const booked = clientsOf(backend.world, job)
  noteSettled(backend, leaving(job))
  if (!user || booked.length === 0) return
  const news = {
    title: `${fullNameOf(user)} vuelve a trabajar en ${store.name}`,
    content: ['Estas citas son otra vez con esa persona:', ...booked],
    waiting: leaving(job),
  }
  tellOwners(backend, store, news, [user])
}
