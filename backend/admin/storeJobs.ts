import { randomUUID } from 'node:crypto'
import type { JobAssignment } from '@/admin/userRecords'
import { formatFires } from '@/core/format'
import { sameId } from '@/core/wire'
import { jobName } from '@/store/people/jobs'
import { takesOrders } from '@/store/storeTraits'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { ofStore, staffIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import { accountOf } from '../store/storeMoney.ts'
import {
  clientsOf,
  tellOfComingBack,
  tellOfJob,
  tellOfLeaving,
  tellOfNewRole,
  tellOfRole,
} from '../store/tellOwners.ts'
import { rolesOf } from '../store_finance/storeRoles.ts'
import { offerWaiting } from '../transport/callDrivers.ts'
import { leaveTrips } from '../transport/leaveTrips.ts'
import { userWith } from './users.ts'

/** How the console adds people to a store's staff, and removes them. */
export const storeJobs: Family = {
  routes(router, backend) {
    const { world } = backend

    router.post('/admin/store-staff/assign', (req, res) => {
      const { user_id, store_id, role } = req.body as JobAssignment
      const user = userWith(world, String(user_id))
      const store = backend.storeOf(store_id)
      const storeId = String(store.id)
      const { permissions } =
        rolesOf(world, storeId).find(({ role_key }) => role_key === role) ??
        refuse(400, 'Rol desconocido')
      // Each person has one job in a store: a new role replaces the old one.
      let job = ofStore(world.staff, storeId).find((one) => sameId(one.user_id, user.id))
      if (!job) {
        job = { id: randomUUID(), store_id: storeId, user_id: user.id, role, is_active: false }
        world.staff.push(job)
      }
      const wasOff = !job.is_active
      const isNews = wasOff || job.role !== role
      Object.assign(job, { role, permissions, is_active: true })
      res.json({ success: true })
      if (!isNews) return
      leaveTrips(backend, user, backend.userOf(req))
      tellOfNewRole(backend, store, job, { wasOff })
      offerWaiting(backend, store.id)
      if (wasOff) tellOfComingBack(backend, store, job)
      tellOfRole(backend, store, user, role)
    })
    router.delete('/admin/store-staff/:id', (req, res) => {
      const job =
        world.staff.find(({ id, is_active }) => is_active && id === req.params.id) ??
        refuse(404, 'Esa asignación ya no existe')
      const store = backend.storeOf(job.store_id)
      // The last person on the staff can't be removed while the store sells: customers pay to their
      // accounts.
      const isSelling = takesOrders(store) && store.products.length > 0
      if (isSelling && staffIn(world, store.id).length === 1) {
        return refuse(
          409,
          `Nadie más atiende ${store.name}, y sus clientes seguirían pagando. Asigna antes a otra persona, o deja la tienda inactiva.`,
        )
      }
      // The record stays, as sold appointments name it.
      job.is_active = false
      res.json({ success: true })
      const share = accountOf(world, store.id).owedToSellers[job.user_id] ?? 0
      const due = share > 0 ? ` La tienda aún te debe ${formatFires(share)} de comisiones.` : ''
      const isBooked = clientsOf(world, job).length > 0
      const hours = isBooked ? ' Ya no atiendes las citas que tenías allí.' : ''
      // The person reads it too, and can say if it is a mistake.
      tellOfJob(backend, job, {
        title: `Ya no tienes acceso a ${store.name}`,
        content: `Te quitaron el rol: ${jobName(job.role)}.${hours}${due} Si es un error, escribe a soporte. Si tu cuenta quedó abierta en un equipo de la tienda, cambia tu contraseña: así se cierra allí.`,
        // With appointments, the message is also shown above every page: colleagues give them now.
        ...(isBooked && { message_type: 'reserva_cambiada' }),
      })
      tellOfLeaving(backend, store, job)
      // Nobody else would bring the orders that a store's courier has taken.
      const user = userIn(world, job.user_id)
      if (user) leaveTrips(backend, user, backend.userOf(req))
      // Their open pages must no longer get customers' messages. They connect again, to the rooms
      // still allowed.
      backend.dropConnections(job.user_id)
    })
  },
}
