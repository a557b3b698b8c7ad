/*
 * Shows who invited the user, with a button that sends that person a tap. A successful tap
 * refreshes the referrals query, from which the parent derives hasTapped, so the button stays
 * disabled after the request ends. Failures go to a handler of their own, because a 429 here means
 * that the daily tap is used up.
 */
import { formatDateTime } from '@/core/format'
import { HttpFailure, showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { useWrite } from '@/core/writes/useWrite'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'
import { profileQueries } from '../queries'
import type { ReferredPerson } from '../records'

function sayFailedTap(error: unknown): void {
  if (!(error instanceof HttpFailure) || error.status !== 429) {
    return showFailure(error, 'Error al enviar tap')
  }
  // The back end's own reason: the usual text for a 429 says to wait a moment, which is wrong here.
  const reason = error.body?.error || 'Solo puedes enviar un tap cada 24 horas'
  // Without a usable time for the next tap, the reason is shown alone.
  const next = formatDateTime(error.body?.next_available_at as string | undefined)
  toast.error(next ? `${reason} (próximo tap: ${next})` : reason)
}

/** The person who invited the user. They can be greeted once a day. */
export function Leader({
  leader,
  hasTapped,
}: {
  leader: ReferredPerson | null | undefined
  hasTapped: boolean
}) {
  // A signed-in user is a precondition: user!.id is read in the render itself, so a missing user
  // would throw.
  const { user } = useAuth()
  const tap = useWrite({
    send: (target_user_id: string) =>
      http.post('/api/referrals/tap', { target_user_id }, { hasOwnRateLimit: true }),
    refreshes: [profileQueries.referrals(user!.id).queryKey],
    success: 'Tap enviado',
    failure: null,
    onFailure: sayFailedTap,
  })
  // The label follows this flag too, so the button already reads "Tap en 24h" while the request
  // runs.
  const mayTap = !hasTapped && !tap.isRunning
  const name = leader?.display_name || leader?.username

  return (
    <div className="flex items-center gap-3">
      {name && <Avatar name={name} />}
      <div className="min-w-0 flex-1">
        <h3 className="text-note font-medium text-soft">Mi líder</h3>
        {leader ? (
          <p className="font-semibold wrap-anywhere">
            {name} <span className="font-normal text-soft">@{leader.username}</span>
          </p>
        ) : (
          <p className="text-soft">Aún no tienes líder asignado.</p>
        )}
      </div>
      {leader && (
        <Button look="quiet" size="small" disabled={!mayTap} onClick={() => tap.run(leader.id)}>
          {mayTap ? 'Enviar Tap' : 'Tap en 24h'}
        </Button>
      )}
    </div>
  )
}
