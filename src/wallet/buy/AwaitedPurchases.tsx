import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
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

/** What the message about a rejected purchase says; `id` is the purchase's. */
export interface Rejection {
  id: string
  title: string
  content: string
  created_at: string
  /** Unread, it would still be said once they are asked for again, and have come. */
  onSeen: () => void
}

/**
 * What was asked for and hasn't come yet, or was rejected for a wrong digit, so that nobody pays for it a
 * second time.
 */
export function AwaitedPurchases({ rejections = [] }: { rejections?: Rejection[] }) {
  const { user } = useAuth()
  const { data: awaited = [] } = useQuery(walletQueries.awaited(user?.id))
  const [rejected, setRejected] = useState<string[]>([])
  const over = awaited.map(({ id }) => id).filter((id) => rejections.some((one) => one.id === id))
  // The message about a rejected one leads here, also on a device that has not asked for it.
  const linked = useSearchParams()[0].get('rejected')
  if (linked) over.push(linked)
  const news = over.filter((id) => !rejected.includes(id))
  if (news.length > 0) setRejected([...rejected, ...news])

  const wasAskedAgain = ({ created_at }: Rejection) =>
    awaited.some((one) => Date.parse(one.created_at) > Date.parse(created_at))
  const toCorrect = rejections.filter((one) => rejected.includes(one.id) && !wasAskedAgain(one))
  const noteSeen = useEffectEvent((id: string) => {
    forget(id)
    toCorrect.find((one) => one.id === id)?.onSeen()
  })
  useEffect(() => rejected.forEach((id) => noteSeen(id)), [rejected])
  return (
    <>
      {toCorrect.map(({ id, title, content }) => (
        <Notice key={id} tone="bad" title={title}>
          <p className="wrap-anywhere whitespace-pre-line">{content}</p>
        </Notice>
      ))}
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
