/*
 * Holds the pieces that raffle cards are built from: the frame, the name as a link, the
 * description, a second link and the cancel button. The name and the second link lead to the same
 * path, made from the raffle's code. Only the cancel button has behaviour of its own: it checks
 * the session, asks, cancels and reports.
 */
import { Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import type { Raffle } from '../records'
import { useCancelRaffle } from '../writes'
import { refundTexts } from './refunds'

export const CardFrame = ({ children }: { children: ReactNode }) => (
  <article
    data-openable
    className="flex cursor-pointer h-full min-w-0 flex-col gap-3 rounded-card border border-line bg-panel p-4 transition-colors duration-150 hover:border-faint"
  >
    {children}
  </article>
)

export const CardName = ({ raffle, className }: { raffle: Raffle; className: string }) => (
  <h2 className={cx('wrap-anywhere', className)}>
    <Link to={paths.raffle(raffle.code)} data-opener>
      {raffle.name}
    </Link>
  </h2>
)

/**
 * A null or empty description is returned as it is, and React draws nothing for either.
 */
export const Description = ({ raffle }: { raffle: Raffle }) =>
  raffle.description && <p className="line-clamp-2 wrap-anywhere text-soft">{raffle.description}</p>

/** A second link to the room, for fingers only: the keyboard uses the name's. */
export const WayIn = ({
  raffle,
  look,
  children,
}: {
  raffle: Raffle
  look: 'main' | 'quiet'
  children: string
}) => (
  <Link
    to={paths.raffle(raffle.code)}
    tabIndex={-1}
    className={cx(buttonClass({ look }), 'flex-1')}
  >
    {children}
  </Link>
)

/** Shown to the host and to administrators, until the raffle has ended. */
export function CancelButton({ raffle }: { raffle: Raffle }) {
  const { code, name, hostId, status } = raffle
  const { user, isAdmin } = useAuth()
  // The hooks stand before the early return because React needs them called in the same order on
  // every render.
  const cancellation = useCancelRaffle(code, 'Error al cancelar')
  // The null check comes first, so user.id is read only with somebody signed in; isAdmin is asked
  // only if that person is not the host.
  const mayCancel = user !== null && (sameId(user.id, hostId) || isAdmin())
  if (!mayCancel || status === 'finished' || status === 'cancelled') return null

  const cancel = async () => {
    // The card pair holds the question's text about refunds and the later toast, both chosen by
    // the raffle's mode.
    const [refunds, done] = refundTexts(raffle).card
    const question = `⚠️ ¿Cancelar "${name}"?\n\n${refunds}\nEsta acción no se puede revertir.`
    // A refused question starts no request, and the success toast needs a truthy result from run.
    if (window.confirm(question) && (await cancellation.run())) toast.success(done)
  }
  return (
    <IconButton
      isPlain
      label="Cancelar rifa"
      icon={<Trash2 />}
      disabled={cancellation.isRunning}
      onClick={() => void cancel()}
      className="-m-2 ml-0 text-bad!"
    />
  )
}
