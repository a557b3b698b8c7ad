import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'
import { formatDateTime, formatFires } from '@/core/format'
import { SupportLink } from '@/core/links/SupportLink'
import { readAgain } from '@/core/net/queryClient'
import { onceShown } from '@/core/screens/onceShown'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { FIRE_REQUESTS, walletQueries } from '../queries'
import { forgetAwaited, proofOf } from './awaited'

function forget(id: string): void {
  forgetAwaited(id)
  readAgain([FIRE_REQUESTS])
}

/** The message about a rejected purchase; `id` is the purchase's. */
export interface Rejection {
  id: string
  title: string
  content: string
  is_read: boolean
  /** Marks the message as read. */
  onSeen: () => void
}

/**
 * The purchases that haven't come yet, and those that were rejected, as for a wrong digit. They
 * are shown so that nobody pays twice.
 */
export function AwaitedPurchases({ rejections = [] }: { rejections?: Rejection[] }) {
  const { user } = useAuth()
  const { data: kept = [] } = useQuery(walletQueries.awaited(user?.id))
  // The message about a rejected purchase leads here, also on a device that hasn't made it.
  const linked = useSearchParams()[0].get('rejected')
  const [seen, setSeen] = useState<string[]>([])

  const isOpen = ({ id, is_read }: Rejection) =>
    !is_read || id === linked || seen.includes(id) || kept.some((one) => one.id === id)
  const awaited = kept.filter(
    ({ id }) => id !== linked && !rejections.some((rejection) => rejection.id === id),
  )
  const noteSeen = ({ id, onSeen }: Rejection) => {
    setSeen((others) => [...others, id])
    forget(id)
    onceShown(onSeen)
  }
  return (
    <>
      {rejections.filter(isOpen).map((rejection) => (
        <Rejected
          key={rejection.id}
          {...rejection}
          isLinked={rejection.id === linked}
          onSeen={() => noteSeen(rejection)}
        />
      ))}
      {awaited.map((purchase) => (
        <Notice
          key={purchase.id}
          tone="warning"
          title={`Ya pediste ${formatFires(purchase.amount)}: no transfieras otra vez por ellos`}
        >
          <p>
            Llegan cuando confirmemos tu pago; si lo rechazamos, te avisamos. ¿Te equivocaste en el
            monto? Pide el correcto con la misma referencia. ¿Tardan más de dos días?{' '}
            <SupportLink />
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

/** A rejection. It stands above the form, so a buyer who is further down gets a message, too. */
function Rejected({ title, content, isLinked, onSeen }: Rejection & { isLinked: boolean }) {
  const place = useRef<HTMLDivElement>(null)
  const noteSeen = useEffectEvent(onSeen)
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.at(-1)?.isIntersecting) return
        observer.disconnect()
        noteSeen()
      },
      { threshold: 0.5 },
    )
    observer.observe(place.current!)
    return () => observer.disconnect()
  }, [])
  useEffect(() => {
    if (isLinked) place.current?.scrollIntoView({ block: 'nearest' })
  }, [isLinked])
  return (
    <div ref={place} className="scroll-mt-20">
      <Notice tone="bad" title={title}>
        <p className="wrap-anywhere whitespace-pre-line">{content}</p>
      </Notice>
    </div>
  )
}
