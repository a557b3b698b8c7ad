/*
 * Draws who sent one identity submission, how to reach them, and badges for the face match, the
 * number read from the card and the status. It keeps no state and fetches nothing, so all it shows
 * comes from the record passed in. Contact details that are empty are left out.
 */
import { formatDateTime, formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'
import { Badge } from '@/ui/Badge'
import type { QueuedVerification } from '../kycRecords'

/**
 * An empty display name falls through to the username, and an empty username to the fixed text, so
 * the result is not blank.
 */
export const nameOf = ({ display_name, username }: QueuedVerification) =>
  display_name || username || 'Sin nombre'

/**
 * Both limits are inclusive: 70 is good, 69 and 40 are warning, 39 is bad.
 */
const toneOf = (score: WireNumber) =>
  toNumber(score) >= 70 ? 'good' : toNumber(score) >= 40 ? 'warning' : 'bad'

/** The sender of a submission, and the results of its automatic checks. */
export function Submission({ of: one }: { of: QueuedVerification }) {
  // A score of 0 still gets its badge, because the test below excludes null and undefined rather
  // than falsy values.
  const { face_match_score: score, ocr_extracted_data: read, status, rejection_reason } = one
  return (
    <div className="grid gap-2">
      <p className="wrap-anywhere">
        <b className="font-semibold">{nameOf(one)}</b>{' '}
        <span className="text-soft">@{one.username}</span>
      </p>
      <p className="flex flex-wrap gap-x-4 text-note wrap-anywhere text-soft">
        {one.email && <span>Email: {one.email}</span>}
        {one.phone && <span>Teléfono: {one.phone}</span>}
        {one.ci_full && <span>Cédula: {one.ci_full}</span>}
        <span className="text-faint">Enviado: {formatDateTime(one.created_at)}</span>
      </p>
      {/* The last rejection is shown, as the same papers may be sent again and reach another administrator. */}
      {rejection_reason && (
        <p className="text-note wrap-anywhere text-ink">Rechazada antes: {rejection_reason}</p>
      )}
      <p className="flex flex-wrap gap-1.5">
        {score !== undefined && score !== null && (
          <Badge tone={toneOf(score)}>Face: {formatShortAmount(score)}%</Badge>
        )}
        {read?.cedula && <Badge>CI: {read.cedula}</Badge>}
        {status === 'pending' ? (
          <Badge tone="warning">Pendiente</Badge>
        ) : status === 'in_review' ? (
          <Badge tone="accent">En revisión</Badge>
        ) : (
          <Badge>{status}</Badge>
        )}
      </p>
    </div>
  )
}
