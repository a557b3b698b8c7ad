import { SupportLink } from '@/core/links/SupportLink'
import { Notice } from '@/ui/Badge'

/** Explains why a new password is needed. */
export const ChangeIsDue = () => (
  <Notice tone="warning" title="Debes cambiar tu contraseña">
    La que tienes es temporal y otros podrían conocerla. Elige una nueva para continuar, con un
    código que te llega por Telegram o Email. ¿No puedes recibirlo? <SupportLink />
  </Notice>
)
