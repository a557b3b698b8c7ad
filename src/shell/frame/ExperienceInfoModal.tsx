/*
 * Shows the user's experience points with a short explanation, and a link to the wallet address
 * that opens the purchase. The link replaces the current history entry, so Back doesn't return to
 * the one this dialog was open on.
 */
import { Link } from 'react-router'
import { formatCount } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { useFreshUser } from '@/core/session/useFreshUser'
import { buttonClass } from '@/ui/Button'
import { Stat } from '@/ui/Card'
import { Dialog } from '@/ui/overlays/Dialog'

/** Says what experience points are for, and leads to where they are sold. */
export function ExperienceInfoModal({ isOpen, onClose }: DialogControl) {
  // The hook is told whether the dialog is open. Without a user, `formatCount` gets undefined and
  // has to cope with it.
  const user = useFreshUser(isOpen)
  return (
    <Dialog isOpen={isOpen} title="Experiencia" onClose={onClose}>
      <div className="grid gap-4">
        <Stat label="Tu experiencia" value={`⭐ ${formatCount(user?.experience)}`} />
        <p className="text-soft">
          La experiencia muestra cuánto has vivido en TARVOQOR. Sube cuando juegas y también puedes
          comprarla con Monedas y Fuegos.
        </p>
        <Link
          replace
          to={paths.wallet({ open: 'buy_experience' })}
          className={buttonClass({ isWide: true })}
        >
          Comprar experiencia
        </Link>
      </div>
    </Dialog>
  )
}
