/*
 * Gives the console a queue of garage sale posts to approve or reject, and the lists of
 * communities and forbidden words. A post belongs to a store's products, while its moderation
 * status is kept apart in `world.postNotes` under the same id, so a decision needs both. After a
 * decision the seller gets a message in their inbox, and the post leaves the queue because it is
 * no longer pending.
 */
import type { QueuedPost } from '@/admin/offerRecords'
import { paths } from '@/core/links/paths'
import { plainText } from '@/core/search'
import type { Product } from '@/store/records'
import { moderate, postsOf } from '../market/garageSales.ts'
import { neighbourOf } from '../market/garageSeed.ts'
import type { Backend, Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredStore } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'

/** Tells a seller what the staff have decided about their post, as they don't look again by themselves. */
function tellSeller(
  backend: Backend,
  store: StoredStore,
  { id, name, is_active: isApproved }: Product,
): void {
  // No neighbour belongs to a store that isn't a garage sale, and then nobody is told.
  const seller = neighbourOf(backend.world, store)
  if (!seller) return
  // The decision is read from the product's `is_active`, not passed in, so the product must be up
  // to date by now.
  const told = isApproved
    ? { title: 'Aprobamos tu publicación', content: `Tus vecinos ya ven «${name}».` }
    : {
        title: 'Rechazamos tu publicación',
        content: `Tus vecinos no ven «${name}». Cambia su nombre, descripción o fotos para que la revisemos otra vez.`,
      }
  deliver(backend, seller.id, {
    ...told,
    // A later decision replaces an unread one.
    replaces: `post:${id}`,
    category: 'commerce',
    message_type: 'venta de garaje',
    metadata: { url: paths.myPosts },
  })
}

/** How the console checks the neighbours' garage sales. */
export const adminGarageSales: Family = {
  routes(router, backend) {
    const { world } = backend
    router.get('/admin/garage-sales/moderation-queue', (_req, res) => {
      // Takes the posts of neighbours' stores alone, adds the store's name to a copy of each, and
      // puts the oldest pending post first.
      const posts = world.stores
        .filter((store) => neighbourOf(world, store))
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
      const notes = world.postNotes.get(req.params.id)
      const isPost = ({ id }: Product) => id === req.params.id
      // The route gets just the post's id, so its store has to be searched for. The store is
      // needed to find the seller.
      const store = world.stores.find(({ products }) => products.some(isPost))
      const product = store?.products.find(isPost)
      if (!notes || !store || !product) return refuse(404, 'La publicación ya no existe')
      // Two administrators may have the same queue open: the first decision stands, and the second
      // gets a 409 instead of overwriting it and telling the seller again.
      if (notes.moderation_status !== 'pending') {
        return refuse(409, 'Otro administrador ya decidió sobre esta publicación')
      }
      moderate(product, notes, action === 'approve' ? 'approved' : 'rejected')
      // Must follow `moderate`, as tellSeller takes the outcome from the product.
      tellSeller(backend, store, product)
      res.json({ success: true })
    })

    router.get('/admin/garage-sales/communities', (_req, res) => {
      res.json(world.communities)
    })
    router.post('/admin/garage-sales/communities', (req, res) => {
      const name = (req.body as { name: string }).name.trim()
      if (!name) return refuse(400, 'Escribe un nombre')
      // Both names go through plainText, so spellings that it makes equal count as the same place.
      // The refusal quotes the name already stored.
      const known = world.communities.find((one) => plainText(one.name) === plainText(name))
      if (known) return refuse(409, `Ya existe la localidad «${known.name}»`)
      // One more than the highest id: 1, 2 and 5 give 6, and gaps aren't filled. The 0 makes an
      // empty list start at 1, where Math.max without arguments would give -Infinity.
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
