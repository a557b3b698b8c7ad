import { BellRing } from 'lucide-react'
import { toast } from '@/ui/toast'
import type { PushRegistrationResult } from '@/core/push'
import { writeStored } from '@/core/storage'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/Dialog'

export const PUSH_ANSWERED_KEY = 'push_permission_modal_shown'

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
  const [tell, text] = OUTCOMES[result.reason] ?? [toast.error, 'No se pudo activar notificaciones']
  tell(text)
}

/** Offers push notifications, once per device unless it is only closed. */
export function PushPrompt({
  isOpen,
  onClose,
  register,
}: {
  isOpen: boolean
  onClose: () => void
  register: () => Promise<PushRegistrationResult>
}) {
  const answer = () => {
    onClose()
    writeStored(PUSH_ANSWERED_KEY, 'true')
  }
  const activate = async () => {
    answer()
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
