import { randomUUID } from 'node:crypto'
import type {
  AdminUserRow,
  AvailableRole,
  CredentialsReset,
  JobAssignment,
  ResetRequest,
  RolesUpdate,
  RolesUpdated,
  UsersAnswer,
} from '@/admin/userRecords'
import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { RoleName } from '@/core/session/user'
import { sameId } from '@/core/wire'
import { jobName } from '@/store/people/jobs'
import { isDriver } from '@/transport/drivers'
import { TEMPORARY_PASSWORD } from '../accounts/passwords.ts'
import { endSessions } from '../accounts/signIn.ts'
import type { Family } from '../server/backend.ts'
import { isAdmin } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { searchPeople } from '../server/searchPeople.ts'
import type { StoredUser } from '../server/world.ts'
import { deliver, noteSettled } from '../shell/inbox.ts'
import { accountOf } from '../store/storeMoney.ts'
import { wayToWork } from '../store/systemRoles.ts'
import {
  clientsOf,
  tellOfComingBack,
  tellOfJob,
  tellOfLeaving,
  tellOfNewOwner,
  tellOfPromisedFires,
} from '../store/tellOwners.ts'
import { rolesOf } from '../store_finance/storeRoles.ts'
import { leaveTrips, tellOfReturn } from '../transport/leaveTrips.ts'
import { callOffWithdrawals } from './withdrawalReviews.ts'

const LISTED = 50

const ROLES: Record<RoleName, string> = {
  user: 'Compra, juega y guarda su dinero',
  vip: 'Cliente preferente',
  moderator: 'Cuida los chats',
  admin: 'Entra a la consola de administración',
  mavo: 'Dueño de la plataforma',
  ruvo: 'Promotor: gana comisiones por quienes invita',
  transportista: 'Conductor de viajes y entregas',
}

const rowOf = (user: StoredUser): AdminUserRow => {
  const { id, username, display_name, email, phone, tg_id, roles } = user
  const { coins_balance, fires_balance } = user
  return { id, username, display_name, email, phone, tg_id, coins_balance, fires_balance, roles }
}

/** Made anew for each search, since names change. */
export const userSearch = (search: string) =>
  searchPeople<StoredUser>(({ username, display_name, email, phone, tg_id }) => [
    username,
    display_name,
    email,
    phone,
    tg_id,
  ])(search)

/** What the console does with users: their roles on the platform, their jobs and their password. */
export const adminUsers: Family = {
  routes(router, backend) {
    const { world } = backend
    const userWith = (id: string) =>
      world.users.find((user) => user.id === id) ?? refuse(404, 'No encontramos a ese usuario')

    router.get('/admin/users', (req, res) => {
      const { search = '', role } = req.query as Record<string, string | undefined>
      const isWanted = userSearch(search)
      const found = world.users.filter(
        (user) => (!role || user.roles.includes(role)) && isWanted(user),
      )
      res.json({
        users: found.slice(0, LISTED).map(rowOf),
        total: found.length,
      } satisfies UsersAnswer)
    })
    router.post('/admin/users/:id/reset-credentials', (req, res) => {
      const user = userWith(req.params.id)
      if (isAdmin(user)) backend.ownerOf(req)
      const { only } = (req.body ?? {}) as ResetRequest
      if (only) {
        if (!user[only]) return refuse(409, 'La cuenta ya no tiene ese dato')
        // A thief links a phone or a Telegram of their own, and would come back by it.
        if (only !== 'email') Object.assign(user, { email: undefined, has_google: false })
        if (only !== 'tg_id') user.tg_id = null
        if (only !== 'phone') Object.assign(user, { phone: null, is_phone_verified: false })
        world.botLinks.delete(user.id)
        // Else the owner's next withdrawal is offered the thief's bank account.
        world.payoutData.delete(user.id)
        callOffWithdrawals(backend, user, backend.userOf(req))
      }
      // Whoever knows the temporary one still needs the code that goes to the owner.
      const password = user.email || user.tg_id ? TEMPORARY_PASSWORD : null
      Object.assign(user, {
        password,
        must_change_password: password !== null,
        security_question: null,
        security_answer: null,
      } satisfies Partial<StoredUser>)
      res.json({ success: true, temporary_password: password } satisfies CredentialsReset)
      endSessions(backend, user)
    })

    router.get('/admin/roles/available', (req, res) => {
      backend.ownerOf(req)
      const roles = Object.entries(ROLES).map(([name, description]) => ({
        id: name,
        name: name as RoleName,
        description,
      }))
      res.json({ data: roles } satisfies { data: AvailableRole[] })
    })
    router.patch('/admin/users/:id/roles', (req, res) => {
      const owner = backend.ownerOf(req)
      const user = userWith(req.params.id)
      const { roles } = req.body as RolesUpdate
      const isKnown = (role: string) => Object.hasOwn(ROLES, role) || user.roles.includes(role)
      if (!Array.isArray(roles) || !roles.every(isKnown)) return refuse(400, 'Rol desconocido')
      const hasOwner = world.users.some((one) => one !== user && one.roles.includes('mavo'))
      if (!hasOwner && !roles.includes('mavo')) {
        return refuse(409, 'La plataforma necesita un dueño')
      }
      // Who waits for this would otherwise learn it only by chance.
      const drives = roles.includes('transportista')
      if (drives !== user.roles.includes('transportista')) {
        const told = drives
          ? {
              title: 'Ya puedes conducir',
              content: 'Abre «Solicitudes de Transporte» en el lobby y acepta tu primer viaje.',
            }
          : {
              title: 'Ya no puedes conducir',
              content: 'Te quitaron el rol de conductor. Si es un error, escribe a soporte.',
            }
        deliver(backend, user.id, {
          ...told,
          category: 'system',
          message_type: 'transporte',
          replaces: 'drives',
          metadata: drives ? { url: paths.transport } : null,
        })
      }
      // "Te eligió como transportista" promises them word of orders that will never come.
      if (!drives) {
        for (const id of Object.keys(world.deliveryStaff))
          noteSettled(world, `courier:${id}`, user.id)
      }
      // What was paid until now is shared out weeks later.
      if (user.roles.includes('ruvo') !== roles.includes('ruvo')) {
        const promoters = world.users.filter((one) => one.roles.includes('ruvo'))
        const promoter_ids = promoters.map(({ id }) => id)
        for (const paid of world.treasury.commissions) paid.promoter_ids ??= promoter_ids
      }
      const drove = isDriver(user)
      const hadAll = isAdmin(user)
      user.roles = roles
      if (drove) leaveTrips(backend, user, owner)
      if (!drove && isDriver(user)) tellOfReturn(backend, user)
      // An administrator hears what customers write to any store, on a page that is still open.
      if (hadAll && !isAdmin(user)) backend.dropConnections(user.id)
      res.json({ data: rowOf(user) } satisfies RolesUpdated)
    })

    router.post('/admin/store-staff/assign', (req, res) => {
      const { user_id, store_id, role } = req.body as JobAssignment
      const user = userWith(String(user_id))
      const store = backend.storeOf(store_id)
      const { id: storeId, name: storeName } = store
      const { permissions } =
        rolesOf(world, String(storeId)).find(({ role_key }) => role_key === role) ??
        refuse(400, 'Rol desconocido')
      // One job for each person and store: another role takes the place of the first.
      let job = world.staff.find(
        (one) => sameId(one.store_id, storeId) && sameId(one.user_id, user.id),
      )
      if (!job) {
        job = {
          id: randomUUID(),
          store_id: String(storeId),
          user_id: user.id,
          role,
          is_active: false,
        }
        world.staff.push(job)
      }
      const wasOff = !job.is_active
      const isNews = wasOff || job.role !== role
      Object.assign(job, { role, permissions, is_active: true })
      res.json({ success: true })
      if (!isNews) return
      leaveTrips(backend, user, backend.userOf(req))
      const { text, url } = wayToWork(role)
      const clients = wasOff ? clientsOf(world, job) : []
      const isAwaited = clients.length > 0
      const news = isAwaited ? 'Vuelves a atender tus citas en' : 'Ya tienes acceso a'
      tellOfJob(backend, job, {
        // Who was its owner would take the other words for good news.
        title: wasOff
          ? `${news} ${storeName}`
          : `Tu rol en ${storeName} es ahora: ${jobName(role)}`,
        content: [`Tu rol: ${jobName(role)}. ${text}`, ...clients].join('\n'),
        // They have read that others serve these, and would stay at home.
        ...(isAwaited && { message_type: 'reserva_cambiada' }),
        metadata: { url },
      })
      if (wasOff) tellOfComingBack(backend, store, job)
      if (role === 'owner') tellOfNewOwner(backend, store, user)
      else tellOfPromisedFires(backend, store, user)
    })
    router.delete('/admin/store-staff/:id', (req, res) => {
      const job =
        world.staff.find(({ id, is_active }) => is_active && id === req.params.id) ??
        refuse(404, 'Esa asignación ya no existe')
      // Customers still come for the hours that were sold with them.
      job.is_active = false
      res.json({ success: true })
      const store = backend.storeOf(job.store_id)
      const share = accountOf(world, store.id).owedToSellers[job.user_id] ?? 0
      const due = share > 0 ? ` La tienda aún te debe ${formatFires(share)} de comisiones.` : ''
      const isBooked = clientsOf(world, job).length > 0
      const hours = isBooked ? ' Ya no atiendes las citas que tenías allí.' : ''
      // Somebody who was taken off by mistake is the first to see it.
      tellOfJob(backend, job, {
        title: `Ya no tienes acceso a ${store.name}`,
        content: `Te quitaron el rol: ${jobName(job.role)}.${hours}${due} Si es un error, escribe a soporte. Si tu cuenta quedó abierta en un equipo de la tienda, cambia tu contraseña: así se cierra allí.`,
      })
      tellOfLeaving(backend, store, job)
      // Nobody else would bring what a store's own courier has taken.
      const user = world.users.find(({ id }) => id === job.user_id)
      if (user) leaveTrips(backend, user, backend.userOf(req))
      // Their open pages would go on hearing what customers write: they join again where they still may.
      backend.dropConnections(job.user_id)
    })
  },
}
