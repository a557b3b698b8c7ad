import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useSearchParams } from 'react-router'
import { formatDateTime, formatFires } from '@/core/format'
import { readAgain } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { FIRE_REQUESTS, walletQueries } from '../queries'
import { forgetAwaited, proofOf } from './awaited'

function forget(id: string): void {
  forgetAwaited(id)
  readAgain([FIRE_REQUESTS])
}

/** The message about a rejected purchase. */
export interface Rejection {
  title: string
  content: string
  created_at: string
}

/**
 * What was asked for and hasn't come yet, or was rejected for a wrong digit, so that nobody pays for it a
 * second time.
 */
export function AwaitedPurchases({ rejection }: { rejection?: Rejection }) {
  const { user } = useAuth()
  // The message about a rejected one leads here, and its Fires never come.
  const rejected = useSearchParams()[0].get('rejected')
  useEffect(() => {
    if (rejected) forget(rejected)
  }, [rejected])
  const { data: awaited = [] } = useQuery(walletQueries.awaited(user?.id))
  const wasAskedAgain = awaited.some(
    ({ created_at }) => Date.parse(created_at) > Date.parse(rejection?.created_at ?? ''),
  )
  return (
    <>
      {rejection && !wasAskedAgain && (
        <Notice tone="bad" title={rejection.title}>
          <p className="wrap-anywhere whitespace-pre-line">{rejection.content}</p>
        </Notice>
      )}
      {awaited.map((purchase) => (
        <Notice
          key={purchase.id}
          tone="warning"
          title={`Ya pediste ${formatFires(purchase.amount)}: no transfieras otra vez por ellos`}
        >
          <p>
            Llegan cuando confirmemos tu pago. Si lo rechazamos, te avisamos por mensaje y puedes
            pedirlos otra vez.
          </p>
          <p className="text-soft wrap-anywhere">
            {formatDateTime(purchase.created_at)} · Referencia {proofOf(purchase)}
          </p>
          <Button look="plain" size="small" className="-ml-4" onClick={() => forget(purchase.id)}>
            Quitar aviso
          </Button>
        </Notice>
      ))}
    </>
  )
}
