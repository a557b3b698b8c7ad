import { ArrowLeft } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Link, useSearchParams } from 'react-router'
import { like } from '@/core/kept'
import { sitePath } from '@/core/links/sitePaths'
import { timedDraft } from '@/core/session/timedDraft'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'

/** Kept for an hour: by then the bill has ended, or was paid in another way. */
const keptPayment = () => timedDraft('awaited-payment', like({ path: '' }), AN_HOUR_MS, 'session')

/**
 * The payment that sent the user here for Fires, until they leave the page. It isn't kept in
 * the address, which the wallet's dialogs change, and it outlasts a reload.
 */
function useAwaitedPayment(): string | null | undefined {
  const [params] = useSearchParams()
  const asked = sitePath(params.get('returnTo'))
  const [path, setPath] = useState(() => sitePath(keptPayment().read()?.path))
  if (asked && asked !== path) setPath(asked)
  useEffect(() => {
    if (!path) return
    keptPayment().write({ path })
    return () => keptPayment().write(null)
  }, [path])
  return path
}

/** Leads back to a payment, after the Fires for it were bought. */
export function ReturnToPayment() {
  const returnTo = useAwaitedPayment()
  if (!returnTo) return null
  return (
    <Docked at="middle">
      <Link replace to={returnTo} className={cx(buttonClass(), 'shadow-2xl')}>
        <ArrowLeft />
        Volver al pago
      </Link>
    </Docked>
  )
}
