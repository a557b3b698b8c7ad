/*
 * Asks in a dialog whether to turn on push notifications, and tells in a toast how the
 * registration went. Both buttons run `answer`, which closes the dialog and reports the answer to
 * the caller, while the dialog's own `onClose` reports nothing. Accepting goes on to store the
 * wish and wait for `register`, whose result `tellOutcome` turns into words.
 */
import { BellRing } from 'lucide-react'
import { type PushRegistrationResult, setPushWanted } from '@/core/device/push'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'

/**
 * Keyed by the `reason` of a failed result. `Partial` makes a lookup possibly undefined, so the
 * reader of this table has to bring a fallback.
 */
const OUTCOMES: Partial<Record<string, [tell: (text: string) => unknown, text: string]>> = {
  missing_webpush_vapid: [
    toast,
    'Notificaciones no disponibles en este momento (configuración pendiente)',
  ],
  backend_push_disabled: [toast, 'El servicio de notificaciones está desactivado'],
  backend_error: [toast.error, 'Error al registrar en el servidor'],
  no_token: [toast.error, 'No se pudo obtener token de notificación'],
  not_granted: [toast, 'Para activar notificaciones, ve a la configuración de tu navegador'],
  not_supported: [toast, 'Tu navegador no soporta notificaciones push'],
}

function tellOutcome(result: PushRegistrationResult): void {
  if (result.ok) {
    toast.success('Notificaciones activadas')
    return
  }
  // A reason without an entry still gets an error toast with the general text; `no_token`, for
  // example, has its own.
  const [tell, text] = OUTCOMES[result.reason] ?? [toast.error, 'No se pudo activar notificaciones']
  tell(text)
}

/** Asks whether push notifications are wanted. To close it is no answer. */
export function PushPrompt({
  isOpen,
  onClose,
  onAnswered,
  register,
}: {
  isOpen: boolean
  onClose: () => void
  onAnswered: () => void
  register: () => Promise<PushRegistrationResult>
}) {
  const answer = () => {
    onClose()
    onAnswered()
  }
  const activate = async () => {
    // Comes before the wait, so the answer counts even when the registration fails afterwards.
    answer()
    // Overrides a "no" from the profile, or the notifications would end with the next sign-in.
    setPushWanted(true)
    // Only a rejected promise lands in the catch. A result with `ok: false` doesn't throw and is
    // told by `tellOutcome`.
    try {
      tellOutcome(await register())
    } catch {
      toast.error('Error al solicitar permisos')
    }
  }
  return (
    <Dialog isOpen={isOpen} title="Activar notificaciones" onClose={onClose}>
      <p className="text-soft">
        Recibe notificaciones push cuando tengas mensajes nuevos en tu buzón.
      </p>
      <DialogActions>
        <Button look="quiet" onClick={answer}>
          Ahora no
        </Button>
        <Button icon={<BellRing />} onClick={() => void activate()}>
          Activar
        </Button>
      </DialogActions>
    </Dialog>
  )
}
