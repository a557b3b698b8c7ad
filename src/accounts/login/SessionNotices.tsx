/*
 * Notices about a session that has expired, an account that was deleted, and a session that is not
 * yet confirmed. The first two are fixed texts, while the third offers to repeat the check.
 */
import { RotateCw } from 'lucide-react'
import { useAuth, useUnconfirmedSession } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'

export const ExpiredNotice = () => (
  <Notice tone="warning" title="Tu sesión venció">
    Entra de nuevo para seguir donde estabas.
  </Notice>
)

export const DeletedNotice = () => (
  <Notice tone="good" title="Tu cuenta fue eliminada correctamente" />
)

/** Shown to a user whose session couldn't be confirmed, because the back end didn't answer at the start. */
export function UnconfirmedNotice() {
  const { loading } = useAuth()
  const checkAgain = useUnconfirmedSession()
  // The hook gives a function only while there is something to confirm; otherwise nothing is
  // shown.
  if (!checkAgain) return null
  const retry = async () => {
    // Only an attempt that confirms nothing gets a toast, and the button can be pressed again.
    if (!(await checkAgain())) toast.error('Aún no pudimos comprobar tu sesión.')
  }
  return (
    <div className="grid gap-3">
      <Notice title="Tu sesión sigue abierta">
        No pudimos conectar con el servidor para comprobarla. No hace falta que entres de nuevo.
      </Notice>
      <Button icon={<RotateCw />} isBusy={loading} onClick={() => void retry()}>
        Reintentar
      </Button>
    </div>
  )
}
