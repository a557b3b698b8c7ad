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

/** What touches a store's money or who decides about it, and its owners would learn only by chance. */
export function tellOwners(
  backend: BackendCore,
  { id, slug }: Pick<Store, 'id' | 'slug'>,
  news: NewMessage & { metadata?: { url: string } },
  /** Those who did it, or are told in other words. */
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

/** What somebody is in a store now. They would look for what an earlier message had promised them. */
export function tellOfJob(backend: BackendCore, job: StoredStaff, news: NewMessage): void {
  deliver(backend, job.user_id, {
    category: 'commerce',
    message_type: 'tienda',
    replaces: jobNews(job),
    ...news,
  })
}

/** What somebody has asked to take out of the store's wallet, and isn't paid yet. */
const waitingFiresOf = ({ redeems }: World, store: Store, userId: string) =>
  sumOf(
    redeems.filter(
      (one) =>
        one.status === 'pending' && one.user_id === userId && sameId(one.store?.id, store.id),
    ),
    ({ fires_amount }) => toNumber(fires_amount),
  )

const promised = ({ id }: Store, userId: string) => `promised:${id}:${userId}`

/** What "is still to be paid" no longer is, once all of it is decided. */
export function notePromisesDecided(backend: BackendCore, store: Store, userId: string): void {
  if (waitingFiresOf(backend.world, store, userId) === 0)
    noteSettled(backend, promised(store, userId))
}

/** Who sold a store, or works on at its till alone, may have asked for its Fires before. */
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
    // Beside what told of each request, a second "Salen" would count as more.
    title: `Aún salen ${formatFires(fires)} de ${store.name}`,
    content: `Los pidió ${fullNameOf(asker)}, que ya no lleva la tienda, y aún no se pagan. Mira a dónde van en su billetera; si no lo acordaron, escribe a soporte.`,
    metadata: { url: paths.storeWallet(store.slug) },
    replaces: promised(store, asker.id),
    sayFor: AN_HOUR,
  }
  tellOwners(backend, store, news, except)
}

/** What is told of somebody as a store's owner: to the others, and to them. */
export const owning = ({ id }: Pick<Store, 'id'>, userId: string) => `owner:${id}:${userId}`

/** The customers of a store that was sold still pay whoever sold it. Many a new owner worked there before. */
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
 * Whoever owns a store takes its Fires out: whom nobody else had agreed to must not have days for it. They
 * themselves hear whom its customers pay, and of what others are still due to receive.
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

/** What still calls somebody to pages that refuse them now. Once they are back, they hear anew of what still waits. */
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

/** Somebody has another role in a store: what that means for its owners, and what waits for them there. */
export function tellOfRole(
  backend: BackendCore,
  store: Store,
  user: StoredUser,
  role: string,
  by?: StoredUser,
): void {
  // Picked by mistake, and put right: nobody should ask support about it in the evening.
  for (const before of [owning, promised]) noteSettled(backend, before(store, user.id))
  if (role === 'owner') tellOfNewOwner(backend, store, user, by)
  else tellOfPromisedFires(backend, store, user)
  const desk = paths.dashboard(store.slug, 'orders')
  if (!atTheDeskOf(backend.world, store.id).includes(user.id)) {
    endCalls(backend, user.id, (url) => url === desk)
  }
  tellOfWaiting(backend, store.id, user.id)
}

/** Who still comes to somebody: one line an hour, the next one first. */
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
      // Somebody has to call them.
      return `• ${storeMomentOf(start_at)}: ${contactOf(order) || 'Cliente'}`
    })

/**
 * Somebody has come to a store, or has another role there. Who comes back has read that others serve their
 * clients, and would stay at home: also where the first role was a slip, and is put right before they look.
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
  // Who was its owner would take the first words for good news.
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
 * A store's owners ask the platform to take somebody off their staff, and wait for word. That person may have
 * asked for its Fires before, and others have to serve whom they had appointments with.
 */
export function tellOfLeaving(backend: BackendCore, store: Store, job: StoredStaff): void {
  const { user_id } = job
  const { users, deliveryStaff } = backend.world
  const user = users.find(({ id }) => id === user_id)
  if (!user) return
  const inside = `${paths.store(store.slug)}/`
  const chat = paths.storeChat(store.slug)
  // Their clients write there, whom others serve now.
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

/** Whoever read that others have to serve their clients would call those, or send somebody else. */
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
