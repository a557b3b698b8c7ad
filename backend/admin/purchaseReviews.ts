/*
 * Lists purchases of Fires for administrators and carries out their decisions. Approving first
 * looks for other purchases that name the same payment; if there are any, the reviewer must
 * explain in the notes why this one still counts. Then the buyer is credited, or told of the
 * rejection, and the decision is recorded on the request itself. That order matters, because a
 * refused approval must leave the request as it was.
 */
import type { Request } from 'express'
import type { FireRequestList } from '@/admin/reviewRecords'
import { toNumber } from '@/core/numbers'
import { isSameReference } from '@/store/orders/references'
import type { Family } from '../server/backend.ts'
import type { World } from '../server/world.ts'
import { creditPurchase, tellRejection } from '../wallet/firePurchases.ts'
import { isSameTransaction, type StoredFireRequest } from '../wallet/requests.ts'
import { heed, inState, undecided } from './reviews.ts'

/**
 * Warns before approving a payment if another purchase names the same one: two banks may use one
 * reference, or somebody names a payment that isn't theirs.
 */
function warningAbout({ fireRequests }: World, request: StoredFireRequest): string | null {
  // A request is compared by its bank reference if it has one, and otherwise by its transaction.
  // References also match the buyer's own earlier requests, while transactions match just those of
  // other people.
  const { reference, tx_hash, user_id } = request
  // Transactions are public, so anybody can name one.
  const isSame = (one: StoredFireRequest) =>
    reference
      ? one.reference && isSameReference(one.reference, reference)
      : isSameTransaction(one.tx_hash, tx_hash) && one.user_id !== user_id
  const others = fireRequests.filter((one) => one !== request && isSame(one))
  const named = (one: StoredFireRequest) =>
    reference ? `la referencia ${one.reference}` : 'la misma transacción'
  // The cases go by weight: a payment that has already been credited comes before a rival who is
  // still waiting, and that before the buyer's own rejected request. One warning is given, for the
  // first case that applies.
  const paid = others.find(({ status }) => status === 'approved')
  if (paid) {
    return `Con ${named(paid)} ya se pagó la compra de ${paid.username}. Para aprobar esta igual, escribe por qué en las notas`
  }
  const rival = others.find((one) => one.status === 'pending' && one.user_id !== user_id)
  if (rival) {
    return `${rival.username} también espera con ${named(rival)}. Averigua quién pagó; para aprobar esta, escribe en las notas cómo lo sabes`
  }
  // A buyer may ask again for a rejected payment, and meet another administrator.
  const refused = others.find((one) => one.status === 'rejected' && one.user_id === user_id)
  // Past this point the match is by reference, since matching by transaction leaves out the
  // buyer's own requests. That is why the text can name the reference directly.
  if (!refused) return null
  const reason = refused.review_notes?.trim()
  return `Ya se rechazó a ${refused.username} la referencia ${refused.reference}${reason ? ` («${reason}»)` : ''}. Para aprobar esta, escribe en las notas qué cambió`
}

/** How administrators decide about purchases of Fires. */
export const purchaseReviews: Family = {
  routes(router, backend) {
    const { world } = backend
    const decide = (req: Request<{ id: string }>, status: 'approved' | 'rejected') => {
      const reviewer = backend.userOf(req)
      const request = undecided(
        world.fireRequests,
        req.params.id,
        reviewer,
        'esta solicitud',
        ({ reviewer_username }) => reviewer_username,
      )
      const { review_notes = '' } = req.body as { review_notes?: string }
      if (status === 'approved') {
        // Must come before the credit: a warning without notes stops the approval here, while
        // nothing has been paid yet.
        heed(request, reviewer, review_notes, warningAbout(world, request))
        creditPurchase(backend, request)
      } else tellRejection(backend, request, review_notes)
      // The decision is written last, so if a step above fails, the request keeps its earlier
      // status.
      Object.assign(request, {
        status,
        review_notes,
        reviewer_username: reviewer.username,
        reviewed_at: new Date().toISOString(),
      })
      return { success: true }
    }

    router.get('/economy/fire-requests', ({ query }, res) => {
      // Internal fields are left out of each row, among them the buyer's id. `worth` is spread
      // last, so its values win over fields of the same name in the request.
      const requests = inState(world.fireRequests, query, ({ reviewed_at }) => reviewed_at)
        .slice(0, toNumber(query.limit, 50))
        .map(({ user_id, usdt_amount: _, worth, checks, ...request }) => ({ ...request, ...worth }))
      res.json({ requests } satisfies FireRequestList)
    })
    router.put('/economy/fire-requests/:id/approve', (req, res) => {
      res.json(decide(req, 'approved'))
    })
    router.put('/economy/fire-requests/:id/reject', (req, res) => {
      res.json(decide(req, 'rejected'))
    })
  },
}
