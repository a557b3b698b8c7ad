/*
 * Lets the console search users, reset how they sign in and replace their platform roles. Each
 * route finds its user in the shared world, checks who is asking and changes the stored record in
 * place. Resetting an administrator and anything about roles needs the platform's owner. A role
 * change has side effects on messages, commissions, trips and connections; several of them compare
 * old roles with new ones, so their order around the assignment matters. A reset after a theft
 * also calls off the user's open withdrawals.
 */
import type {
  AdminUserRow,
  AvailableRole,
  CredentialsReset,
  ResetRequest,
  RolesUpdate,
  RolesUpdated,
  UsersAnswer,
  WayIn,
} from '@/admin/userRecords'
import { paths } from '@/core/links/paths'
import type { RoleName } from '@/core/session/user'
import { isDriver } from '@/transport/drivers'
import { TEMPORARY_PASSWORD } from '../accounts/passwords.ts'
import { endSessions } from '../accounts/signIn.ts'
import type { Backend, Family } from '../server/backend.ts'
import { isAdmin } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { searchPeople } from '../server/searchPeople.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver, noteSettled } from '../shell/inbox.ts'
import { leaveTrips } from '../transport/leaveTrips.ts'
import { callOffWithdrawals } from './withdrawalReviews.ts'

/**
 * Limits the rows in one answer; the total beside them still counts everyone found, so the console
 * can tell that there are more.
 */
const LISTED = 50

/**
 * The type demands a text for each RoleName. The keys also decide which roles can be given, so an
 * entry added here can be assigned at once.
 */
const ROLES: Record<RoleName, string> = {
  user: 'Compra, juega y guarda su dinero',
  vip: 'Cliente preferente',
  moderator: 'Cuida los chats',
  admin: 'Entra a la consola de administración',
  mavo: 'Dueño de la plataforma',
  ruvo: 'Promotor: gana comisiones por quienes invita',
  transportista: 'Conductor de viajes y entregas',
}

/**
 * Fields are picked one by one so that the password and the security answer in the stored record
 * never reach the console.
 */
const rowOf = (user: StoredUser): AdminUserRow => {
  // A missing e-mail or phone becomes null, as JSON would drop an undefined field; keepOnly leaves
  // the e-mail undefined.
  const { id, username, display_name, email = null, phone = null, tg_id, roles } = user
  const { coins_balance, fires_balance } = user
  return { id, username, display_name, email, phone, tg_id, coins_balance, fires_balance, roles }
}

/** Finds users by name, e-mail, phone or Telegram. Made anew for each search, as names change. */
export const userSearch = (search: string) =>
  searchPeople<StoredUser>(({ username, display_name, email, phone, tg_id }) => [
    username,
    display_name,
    email,
    phone,
    tg_id,
  ])(search)

/**
 * Callers get a user or the request ends with a 404, so they need no check of their own.
 */
export const userWith = (world: World, id: string) =>
  userIn(world, id) ?? refuse(404, 'No encontramos a ese usuario')

/** Removes all ways to sign in but one, after an account was stolen: the others may be the thief's. */
function keepOnly(backend: Backend, user: StoredUser, way: WayIn, by: StoredUser): void {
  // With "phone" as the way to keep, this line and the next clear e-mail, Google and Telegram, and
  // the one after leaves the phone alone. The flags go together with the data they belong to.
  if (way !== 'email') Object.assign(user, { email: undefined, has_google: false })
  if (way !== 'tg_id') user.tg_id = null
  if (way !== 'phone') Object.assign(user, { phone: null, is_phone_verified: false })
  // Goes whichever way is kept, even if that is Telegram.
  backend.world.botLinks.delete(user.id)
  // The saved bank account may be the thief's.
  backend.world.payoutData.delete(user.id)
  // The administrator is passed on because the rejected withdrawals and the warnings to colleagues
  // name them.
  callOffWithdrawals(backend, user, by)
}

/** Messages about roles that people have asked support for, and wait for. */
const AWAITED_ROLES = {
  transportista: {
    given: {
      title: 'Ya puedes conducir',
      content: 'Abre «Solicitudes de Transporte» en el lobby y acepta tu primer viaje.',
      metadata: { url: paths.transport },
    },
    taken: {
      title: 'Ya no puedes conducir',
      content: 'Te quitaron el rol de conductor. Si es un error, escribe a soporte.',
    },
  },
  ruvo: {
    given: {
      title: 'Ya eres promotor Ruvo',
      content: 'Abre tu Panel Ruvo y comparte tu link: ganas comisiones por quienes entren con él.',
      metadata: { url: paths.promoter },
    },
    taken: {
      title: 'Ya no eres promotor Ruvo',
      content:
        'Te quitaron el rol y su parte de las comisiones. Sigues ganando la de tus referidos, como todos. Si es un error, escribe a soporte.',
    },
  },
}

/**
 * Has to run before the new roles are stored, as it reads the old ones from the same user. Roles
 * that didn't change send nothing: from "user" to "user, ruvo", driving is absent on both sides
 * and is skipped, and only the promoter message goes out.
 */
function tellOfRoles(backend: Backend, { id, roles: before }: StoredUser, now: string[]): void {
  for (const [role, { given, taken }] of Object.entries(AWAITED_ROLES)) {
    const isGiven = now.includes(role)
    if (isGiven === before.includes(role)) continue
    // Giving and taking a role share one key, such as role:ruvo.
    deliver(backend, id, {
      ...(isGiven ? given : taken),
      category: 'system',
      message_type: 'rol',
      replaces: `role:${role}`,
    })
  }
}

/** Remembers who the promoters are now, for commissions that are shared out later. */
function nameTodaysPromoters({ users, treasury }: World): void {
  // Must run while users still have their old roles. Only commissions without a list get one, so
  // those fixed at an earlier change keep their promoters. The commissions filled in here share
  // one array, which therefore must not be edited in place.
  const promoters = users.filter(({ roles }) => roles.includes('ruvo'))
  const promoter_ids = promoters.map(({ id }) => id)
  for (const paid of treasury.commissions) paid.promoter_ids ??= promoter_ids
}

/** Users in the console: their roles on the platform, and resets of their password. */
export const adminUsers: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/admin/users', (req, res) => {
      const { search = '', role } = req.query as Record<string, string | undefined>
      const isWanted = userSearch(search)
      // Without a role in the query, users of any role match; the search text has to match as
      // well.
      const found = world.users.filter(
        (user) => (!role || user.roles.includes(role)) && isWanted(user),
      )
      res.json({
        users: found.slice(0, LISTED).map(rowOf),
        total: found.length,
      } satisfies UsersAnswer)
    })
    router.post('/admin/users/:id/reset-credentials', (req, res) => {
      const user = userWith(world, req.params.id)
      // mavoOf is called for its refusal: anybody but the owner stops here if the account belongs
      // to an administrator.
      if (isAdmin(user)) backend.mavoOf(req)
      const { only } = (req.body ?? {}) as ResetRequest
      if (only) {
        // Checked before anything is removed, as keeping an empty way would leave the account with
        // none.
        if (!user[only]) return refuse(409, 'La cuenta ya no tiene ese dato')
        // Comes before the password is chosen, since that depends on what is left: with only the
        // phone kept, there is none.
        keepOnly(backend, user, only, backend.userOf(req))
      }
      // Signing in also takes a code that is sent to the owner, as others may know the temporary password.
      const password = user.email || user.tg_id ? TEMPORARY_PASSWORD : null
      // Without a password there is nothing to change at the next sign-in, so the flag is false
      // then. The security question goes too, as its answer belongs to the old access.
      Object.assign(user, {
        password,
        must_change_password: password !== null,
        security_question: null,
        security_answer: null,
      } satisfies Partial<StoredUser>)
      res.json({ success: true, temporary_password: password } satisfies CredentialsReset)
      // Ends the sessions of the account that was reset, so owners who reset their own account are
      // signed out as well.
      endSessions(backend, user)
    })

    router.get('/admin/roles/available', (req, res) => {
      backend.mavoOf(req)
      const roles = Object.entries(ROLES).map(([name, description]) => ({
        id: name,
        name: name as RoleName,
        description,
      }))
      res.json({ data: roles } satisfies { data: AvailableRole[] })
    })
    router.patch('/admin/users/:id/roles', (req, res) => {
      const owner = backend.mavoOf(req)
      const user = userWith(world, req.params.id)
      const { roles } = req.body as RolesUpdate
      // Object.hasOwn ignores inherited names such as toString. A role that the user already has
      // is accepted even if ROLES lacks it, so that saving the other roles doesn't fail because of
      // it.
      const isKnown = (role: string) => Object.hasOwn(ROLES, role) || user.roles.includes(role)
      if (!Array.isArray(roles) || !roles.every(isKnown)) return refuse(400, 'Rol desconocido')
      // Looks at everybody except this user, so the check below holds whether or not they are an
      // owner now.
      const hasOwner = world.users.some((one) => one !== user && one.roles.includes('mavo'))
      if (!hasOwner && !roles.includes('mavo')) {
        return refuse(409, 'La plataforma necesita un dueño')
      }
      // Stands after all refusals, so nobody reads of a change that didn't happen, and before the
      // assignment, which would hide the difference.
      tellOfRoles(backend, user, roles)
      // Ends the message that they are a store's chosen driver.
      if (!roles.includes('transportista')) {
        for (const id of Object.keys(world.deliveryStaff))
          noteSettled(backend, `courier:${id}`, user.id)
      }
      // Runs when the role is gained as well as lost, before the list changes: a newcomer gets no
      // share of earlier commissions, and somebody who leaves keeps theirs.
      if (user.roles.includes('ruvo') !== roles.includes('ruvo')) nameTodaysPromoters(world)
      // This and the next line remember the old state, which is gone once the roles are replaced.
      const drove = isDriver(user)
      const hadAll = isAdmin(user)
      user.roles = roles
      // Runs with the new roles already stored, for anybody who could drive before.
      if (drove) leaveTrips(backend, user, owner)
      // Former administrators no longer get the messages that customers write to stores.
      if (hadAll && !isAdmin(user)) backend.dropConnections(user.id)
      res.json({ data: rowOf(user) } satisfies RolesUpdated)
    })
  },
}
