import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { NO_WAY_FOR_CODES, type OneTimeCode } from './useOneTimeCode'

/**
 * Stands above a form that ends with a code, if the user can't get one: users who signed up by
 * SMS have neither e-mail nor Telegram.
 */
export function NoWayForCodes({
  code,
  onOpenContact,
}: {
  code: OneTimeCode
  /** Opens "Mis Datos", where an e-mail can be entered. */
  onOpenContact: () => void
}) {
  if (code.isReachable) return null
  return (
    <Notice tone="warning" title={`${NO_WAY_FOR_CODES}.`}>
      <Button look="plain" size="small" className="-ml-4" onClick={onOpenContact}>
        Ir a Mis Datos → Contacto
      </Button>
    </Notice>
  )
}
