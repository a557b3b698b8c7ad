import { ArrowLeft } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Link, useSearchParams } from 'react-router'
import { like } from '@/core/kept'
import { sitePath } from '@/core/links/sitePaths'
import { lastingDraft } from '@/core/session/lastingDraft'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'

/** A bill ends within the hour: weeks later the button led to one that had been paid in cash. */
const keptPayment = () => lastingDraft('awaited-payment', like({ path: '' }), AN_HOUR_MS, 'session')

/**
 * The payment that sent its payer here, until they leave the page. The address can't hold it,
 * which the wallet's dialogs change, and whoever waits for bought Fires reloads.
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

/** The way back for whoever came to buy the Fires that a payment needs. */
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
