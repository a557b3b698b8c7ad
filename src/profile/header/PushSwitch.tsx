/*
 * Lets the user turn push notifications on and off, and tells how that went. The wish is held
 * twice: as React state for the display, and in the push module, where waiting changes can look it
 * up. A press sets both at once, then queues the slow part, which registers the device or ends
 * push. Because the queue belongs to the module, it outlives the component when the settings are
 * closed.
 */
import { Bell, BellOff } from 'lucide-react'
import { useId, useState } from 'react'
import { endPush } from '@/core/device/endPush'
import {
  isPushWanted,
  type PushRegistrationResult,
  setPushWanted,
  usePushNotifications,
} from '@/core/device/push'
import { isNativeShell } from '@/core/environment'
import { Badge } from '@/ui/Badge'
import { Chip } from '@/ui/Chip'
import { toast } from '@/ui/overlays/toast'

/**
 * The badge by permission, with `off` for when nothing is wanted. `as const` keeps the tones as
 * literal types.
 */
const STATES = {
  granted: { word: 'ON', tone: 'good' },
  denied: { word: 'BLOQ', tone: 'bad' },
  default: { word: 'PEND', tone: 'warning' },
  off: { word: 'OFF', tone: 'neutral' },
} as const

/**
 * Chosen once, when the module loads.
 */
const TEXTS = isNativeShell
  ? {
      note: 'En Android nativo se solicitará permiso del sistema y se registrará el token FCM del dispositivo.',
      unsupported: 'Este dispositivo no soporta notificaciones nativas',
      notGranted: 'Debes permitir notificaciones en Android',
    }
  : {
      note: 'Si tu navegador las bloquea (BLOQ), debes habilitarlas manualmente en ajustes.',
      unsupported: 'Tu navegador no soporta notificaciones push',
      notGranted: 'Debes permitir notificaciones en tu navegador',
    }

function tell(result: PushRegistrationResult) {
  if (result.ok) return toast.success('Notificaciones activadas')
  switch (result.reason) {
    case 'missing_webpush_vapid':
      return toast('Notificaciones no disponibles en este momento (configuración pendiente)')
    case 'backend_push_disabled':
      return toast('El servicio de notificaciones está desactivado')
    case 'not_granted':
      return toast(TEXTS.notGranted)
    case 'backend_error':
      return toast.error('Error al registrar en el servidor')
    case 'no_token':
      return toast.error('No se pudo obtener token de notificación')
    default:
      return toast.error('No se pudo activar notificaciones')
  }
}

/** Changes run one after the other, so that the last one counts. */
let lastChange = Promise.resolve()

/** The switch is on while notifications are wanted. Its badge tells whether they can arrive. */
export function PushSwitch() {
  const labelId = useId()
  const { permissionStatus, supported, requestPermissionAndRegister } = usePushNotifications()
  const [isWanted, setIsWanted] = useState(isPushWanted)
  // The wish goes first: unwanted shows OFF even if permission is granted, while wanted but denied
  // shows BLOQ. A status without an entry counts as PEND.
  const { word, tone } = STATES[isWanted ? permissionStatus : 'off'] ?? STATES.default

  // Runs from the queue, so it compares its own value with the wish as it is now.
  const apply = async (isOn: boolean) => {
    // The switch was changed again while this waited.
    if (isPushWanted() !== isOn) return
    // Returned so that the queue waits for it before a later registration starts.
    if (!isOn) return endPush()
    const result = await requestPermissionAndRegister()
    // The wish may have been withdrawn during the registration. Its result is then not told, and
    // the queued switch-off follows.
    if (isPushWanted()) tell(result)
  }

  const toggle = () => {
    const isOn = !isWanted
    setIsWanted(isOn)
    // Has to come before the queueing, because `apply` gives up when the wish differs from its
    // value.
    setPushWanted(isOn)
    if (!isOn) toast('Notificaciones desactivadas')
    else if (!supported) return void toast.error(TEXTS.unsupported)
    // Pressing on, off, on during a slow registration queues two more changes. The off finds the
    // wish on and does nothing, and the last on registers again.
    lastChange = lastChange.then(() => apply(isOn))
  }

  return (
    <div role="group" aria-labelledby={labelId} className="grid gap-1.5">
      <span id={labelId} className="text-note font-medium text-soft">
        Notificaciones push:
      </span>
      <Chip isChosen={isWanted} icon={isWanted ? <Bell /> : <BellOff />} onClick={toggle}>
        <span className="flex-1">{isWanted ? 'Activar' : 'Desactivadas'}</span>
        <Badge tone={tone}>{word}</Badge>
      </Chip>
      <p className="text-note text-faint">{TEXTS.note}</p>
    </div>
  )
}
