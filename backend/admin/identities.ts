/*
 * Lets administrators see the queue of identity checks and approve or reject each one. Both
 * decisions go through `decide`, which first has `undecided` find the verification and refuse what
 * can't be decided, then records the result and sends the user a message. The only difference
 * between the two is the reason: with one it is a rejection, without one an approval.
 */
import type { KycQueue } from '@/admin/kycRecords'
import { paths } from '@/core/links/paths'
import { sameId, type WireId } from '@/core/wire'
import { decideVerification } from '../profile/kyc.ts'
import type { Backend, Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'

const isQueued = ({ status }: World['verifications'][number]) =>
  status === 'pending' || status === 'in_review'

/** An identity that isn't decided yet, or a refusal. Nobody can decide about their own. */
function undecided({ verifications }: World, id: WireId, reviewer: StoredUser) {
  const verification = verifications.find((one) => sameId(one.id, id))
  if (!verification) return refuse(404, 'No encontramos esa verificación')
  // This is checked before the status, so reviewers get this answer about their own identity even
  // when it is already decided.
  if (verification.user_id === reviewer.id) {
    return refuse(409, 'Otra persona debe decidir sobre tu identidad')
  }
  return isQueued(verification)
    ? verification
    : refuse(409, 'Otro administrador ya decidió sobre esta verificación')
}

/** Records a decision and tells the user. */
function decide(
  backend: Backend,
  id: WireId,
  reviewer: StoredUser,
  rejectionReason?: string,
): void {
  // Refusals happen here, before anything is recorded or sent, so a second decision on the same
  // verification doesn't reach the user.
  const verification = undecided(backend.world, id, reviewer)
  decideVerification(backend.world, verification, rejectionReason)
  const told =
    rejectionReason === undefined
      ? { title: 'Verificamos tu identidad', content: 'Tus documentos fueron aprobados.' }
      : {
          title: 'No pudimos verificar tu identidad',
          content: `Motivo: ${rejectionReason}\nPuedes enviar tus documentos otra vez desde tu perfil.`,
        }
  deliver(backend, verification.user_id, {
    ...told,
    category: 'system',
    message_type: 'identidad',
    replaces: 'identity',
    metadata: { url: paths.myIdentity },
  })
}

/** How the console checks users' identities. */
export const adminIdentities: Family = {
  routes(router, backend) {
    const { world } = backend
    router.get('/kyc/admin/pending', ({ query }, res) => {
      // Reverses the stored order, so the last one stored comes first. `filter` has already made a
      // new list, and the world's own order stays.
      const queued = world.verifications.filter(isQueued).toReversed()
      const verifications = pageOf(queued, query).map(({ user_id, ...verification }) => {
        const owner = userIn(world, user_id)
        // A queued verification may follow a rejected one. Showing the reason from that user's
        // stored rejection tells the reviewer what was wrong before.
        const refused = world.verifications.find(
          (one) => one.user_id === user_id && one.status === 'rejected',
        )
        return {
          ...verification,
          rejection_reason: refused?.rejection_reason,
          display_name: owner?.display_name,
          username: owner?.username,
          email: owner?.email,
          phone: owner?.phone,
        }
      })
      // The total counts the whole queue, not just the page that is sent.
      res.json({ verifications, total: queued.length } satisfies KycQueue)
    })
    router.post('/kyc/admin/:id/approve', (req, res) => {
      decide(backend, req.params.id, backend.userOf(req))
      res.json({ success: true })
    })
    router.post('/kyc/admin/:id/reject', (req, res) => {
      const { reason } = req.body as { reason?: string }
      // `decide` takes a missing reason as an approval, so without this check a rejection sent
      // without one would approve the identity.
      if (!reason?.trim()) return refuse(400, 'Escribe el motivo del rechazo')
      decide(backend, req.params.id, backend.userOf(req), reason)
      res.json({ success: true })
    })
  },
}
