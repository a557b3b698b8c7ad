/*
 * Manages the roles of each store and who holds them. Rights are copied from the role to the staff
 * record, so both editing a role and assigning one must update the records too. Reading takes a
 * place on the staff, while changes need hasSettingsManage. Once a change is stored, the follow-up
 * work on trips, waiting calls and messages runs with the new rights in place.
 */
import { hasSettingsManage } from '@/store/people/staffRights'
import type { StoreRole, StoreStaffMember } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { isAdmin } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { employmentOf, membersOf, staffIn } from '../server/stores.ts'
import { personIn } from '../server/users.ts'
import type { World } from '../server/world.ts'
import { SYSTEM_ROLES } from '../store/systemRoles.ts'
import { tellOfNewRole, tellOfRole } from '../store/tellOwners.ts'
import { offerWaiting } from '../transport/callDrivers.ts'
import { leaveTrips } from '../transport/leaveTrips.ts'

export interface StoreRolesState {
  /** By store id. A store's roles are made when they are first read. */
  storeRoles: Record<string, StoreRole[]>
}

declare module '../server/world.ts' {
  interface World extends StoreRolesState {}
}

export const storeRolesState = (): StoreRolesState => ({ storeRoles: {} })

/**
 * The first read stores the list and later reads return the same objects, so edits to a role last.
 * Each role is a shallow copy that still shares its permissions array with SYSTEM_ROLES: replace
 * that array, never change it in place. Ids such as role-owner repeat in every store and are
 * unique only within one.
 */
export const rolesOf = (world: World, storeId: string) =>
  (world.storeRoles[storeId] ??= Object.entries(SYSTEM_ROLES).map(([role_key, role]) => ({
    ...role,
    id: `role-${role_key}`,
    role_key,
    is_system: true,
  })))

/**
 * The roles of a store and their rights. Each staff member's record holds the rights of their
 * present role.
 */
export const storeRoles: Family = {
  state: storeRolesState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/roles', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(rolesOf(world, req.params.id))
    })

    router.get('/store/:id/roles/staff', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(membersOf(world, req.params.id))
    })

    router.put('/store/:id/roles/:roleId', (req, res) => {
      const caller = backend.staffOf(req, req.params.id, hasSettingsManage)
      const role =
        rolesOf(world, req.params.id).find(({ id }) => id === req.params.roleId) ??
        refuse(404, 'Rol no encontrado')
      const { display_name, description, permissions } = req.body as StoreRole
      if (!Array.isArray(permissions)) return refuse(400, 'Faltan los permisos del rol')
      // Owners must keep the wildcard, or an edit could take away their own right to manage the
      // store.
      if (role.role_key === 'owner' && !permissions.includes('*')) {
        return refuse(400, 'El dueño conserva todos los permisos')
      }
      Object.assign(role, { display_name, description, permissions })
      // Members hold their own copy of the rights, so without this loop they would keep the old
      // ones until their next assignment.
      for (const member of staffIn(world, req.params.id)) {
        if (member.role !== role.role_key) continue
        member.permissions = permissions
        leaveTrips(backend, personIn(world, member.user_id), caller)
      }
      res.json(role)
    })

    router.post('/store/:id/roles/assign', (req, res) => {
      const caller = backend.staffOf(req, req.params.id, hasSettingsManage)
      const { user_id, role_key } = req.body as { user_id: string; role_key: string }
      const staff = staffIn(world, req.params.id)
      const member =
        staff.find((one) => one.user_id === user_id) ?? refuse(404, 'No es parte del staff')
      const role =
        rolesOf(world, req.params.id).find((one) => one.role_key === role_key) ??
        refuse(404, 'Rol no encontrado')
      // Counts for both directions: the member is an owner now, or is to become one.
      const isAboutOwner = [member.role, role_key].includes('owner')
      // The caller must be an owner of this very store. Platform admins pass without that.
      const isOwner = employmentOf(world, caller, req.params.id)?.role === 'owner'
      if (isAboutOwner && !isOwner && !isAdmin(caller)) {
        return refuse(403, 'Solo un dueño da o quita el rol de dueño')
      }
      // True only if the member is an owner and nobody else is. With A as owner and B as seller it
      // holds for A. A second owner C breaks it, as C is an owner but not the member, and for B it
      // fails on A.
      const isOnlyOwner = staff.every((one) => (one.role === 'owner') === (one === member))
      if (isOnlyOwner && role_key !== 'owner') return refuse(400, 'La tienda necesita un dueño')
      // This must be read before the role is overwritten below.
      const isNews = member.role !== role_key
      // Assigning the same role again still refreshes the rights, but ends without messages.
      Object.assign(member, { role: role_key, permissions: role.permissions })
      res.json({ success: true })
      if (!isNews) return
      const store = backend.storeOf(req.params.id)
      // People who change their own role need no message about it.
      if (user_id !== caller.id) {
        tellOfNewRole(backend, store, member, { role: role.display_name || undefined })
      }
      const user = personIn(world, user_id)
      leaveTrips(backend, user, caller)
      offerWaiting(backend, store.id)
      tellOfRole(backend, store, user, role_key, caller)
    })

    router.patch('/store/:id/roles/staff/:staffId/appointments', (req, res) => {
      backend.staffOf(req, req.params.id, hasSettingsManage)
      // Here staffId is the id of the staff record, whereas assigning a role goes by the user's
      // id.
      const member =
        staffIn(world, req.params.id).find(({ id }) => id === req.params.staffId) ??
        refuse(404, 'No es parte del staff')
      member.accepts_appointments = (req.body as StoreStaffMember).accepts_appointments === true
      res.json({ success: true })
    })
  },
}
