import { ArrowLeft } from 'lucide-react'
import { useState } from 'react'
import { Link, useSearchParams } from 'react-router'
import { sitePath } from '@/core/sitePaths'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'

/** The way back for whoever came to buy the Fires that a payment needs. */
export function ReturnToPayment() {
  const [params] = useSearchParams()
  const asked = sitePath(params.get('returnTo'))
  // The wallet's dialogs change the address meanwhile.
  const [returnTo, setReturnTo] = useState(asked)
  if (asked && asked !== returnTo) setReturnTo(asked)
  if (!returnTo) return null
  return (
    <Docked at="middle">
      <Link to={returnTo} className={cx(buttonClass(), 'shadow-2xl')}>
        <ArrowLeft />
        Volver al pago
      </Link>
    </Docked>
  )
}
