import { useAuth } from '@/core/session/session'

/** Says how else the account can be opened: a lost phone's SIM works whatever the password is. */
export function OtherWaysIn() {
  const { user } = useAuth()
  const others = [user?.phone && `un SMS al ${user.phone}`, user?.tg_id && 'tu Telegram']
  const named = others.filter(Boolean).join(' o con ')
  if (!named) return null
  return (
    <p className="text-note text-soft">
      A tu cuenta también se entra con {named}, sin contraseña: si perdiste tu teléfono, cámbialo
      además en «Mis Datos».
    </p>
  )
}
