import { ArrowLeft } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Link, useSearchParams } from 'react-router'
import { sitePath } from '@/core/links/sitePaths'
import { tabArea } from '@/core/session/privateDraft'
import { readStored, writeStored } from '@/core/storage'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'

/**
 * The payment that sent its payer here, until they leave the page. The address can't hold it,
 * which the wallet's dialogs change, and whoever waits for bought Fires reloads.
 */
function useAwaitedPayment(userId: string): string | null | undefined {
  const key = `tq_awaited_payment_${userId}`
  const [params] = useSearchParams()
  const asked = sitePath(params.get('returnTo'))
  const [path, setPath] = useState(() => sitePath(readStored(key, tabArea())))
  if (asked && asked !== path) setPath(asked)
  useEffect(() => {
    if (!path) return
    writeStored(key, path, tabArea())
    return () => void writeStored(key, null, tabArea())
  }, [key, path])
  return path
}

/** The way back for whoever came to buy the Fires that a payment needs. */
export function ReturnToPayment({ userId }: { userId: string }) {
  const returnTo = useAwaitedPayment(userId)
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
