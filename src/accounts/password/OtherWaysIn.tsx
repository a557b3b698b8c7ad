import { useAuth } from '@/core/session/session'

/** Whoever lost their phone would else trust in the new password, while its SIM still opens the account. */
export function OtherWaysIn() {
  const { user } = useAuth()
  const others = [user?.phone && `un SMS al ${user.phone}`, user?.tg_id && 'tu Telegram']
  const named = others.filter(Boolean).join(' o con ')
  return (
    <p className="text-note text-soft">
      Con la nueva, tu cuenta se cierra en los demás dispositivos.
      {named &&
        ` También se entra con ${named}, sin contraseña: si perdiste tu teléfono, cámbialo además en «Mis Datos».`}
    </p>
  )
}
