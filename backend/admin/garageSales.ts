import type { QueuedPost } from '@/admin/offerRecords'
import { postsOf } from '../market/garageSales.ts'
import { garageStoreId } from '../market/garageSeed.ts'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'

/** What the console decides about the neighbours' garage sales. */
export const adminGarageSales: Family = {
  routes(router, { world }) {
    router.get('/admin/garage-sales/moderation-queue', (_req, res) => {
      const sellers = new Set(world.users.map(({ id }) => garageStoreId(id)))
      const posts = world.stores
        .filter(({ id }) => sellers.has(String(id)))
        .flatMap((store) =>
          postsOf(world, store).map((post) => ({ ...post, store_name: store.name })),
        )
        .filter(({ moderation_status }) => moderation_status === 'pending')
        .toSorted((a, b) => a.created_at.localeCompare(b.created_at))
      res.json(posts satisfies QueuedPost[])
    })
    router.post('/admin/garage-sales/moderate/:id', (req, res) => {
      const { action } = req.body as { action?: string }
      if (action !== 'approve' && action !== 'reject') return refuse(400, 'Acción inválida')
      const notes = world.postNotes.get(req.params.id) ?? refuse(404, 'La publicación ya no existe')
      if (notes.moderation_status !== 'pending') {
        return refuse(409, 'Otro administrador ya decidió sobre esta publicación')
      }
      notes.moderation_status = action === 'approve' ? 'approved' : 'rejected'
      res.json({ success: true })
    })

    router.get('/admin/garage-sales/communities', (_req, res) => {
      res.json(world.communities)
    })
    router.post('/admin/garage-sales/communities', (req, res) => {
      const name = (req.body as { name: string }).name.trim()
      if (!name) return refuse(400, 'Escribe un nombre')
      const id = Math.max(0, ...world.communities.map((one) => Number(one.id))) + 1
      const community = { id, name, status: 'active' }
      world.communities.push(community)
      res.status(201).json(community)
    })

    router.get('/admin/garage-sales/forbidden-words', (_req, res) => {
      res.json(world.forbiddenWords)
    })
  },
}
