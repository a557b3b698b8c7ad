import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation } from 'react-router'
import { momentInVenezuela } from '@/core/dates/venezuela'
import { goTo } from '@/core/device/arrivals'
import { formatInvoiceNumber } from '@/core/format'
import { pollEvery, untilItComes } from '@/core/net/polling'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { useNews } from '@/core/screens/news'
import { onceShown } from '@/core/screens/onceShown'
import { isDialogTypedInto } from '@/core/screens/typedWork'
import { useAuth } from '@/core/session/session'
import { doneWith } from '@/core/writes/doneWith'
import { orderNewsOf } from '@/store/orders/orderNews'
import { orderQueries } from '@/store/orders/orderQueries'
import { buyerOf, hasEnded, isCancelled } from '@/store/orders/orderStatus'
import { storeBrandingQuery } from '@/store/storeBranding'
import { useIsHidden } from '@/ui/overlays/closeRequests'
import { pathOf } from '../inbox/messages'
import { isOrderNews } from '../inbox/urgent'
import { useInboxChanges, useKnownMessages } from '../inbox/useInbox'
import { useLiveNews } from '../inbox/useLiveNews'
import type { InboxMessage } from '../records'

const soon = pollEvery(60_000)

/** Says on any page that an order is ready, has come, or never will. */
export function OrderNewsNotice() {
  const unread = useLiveNews(isOrderNews)
  return [...new Set(unread.map(pathOf))].map((path) => {
    const messages = unread.filter((message) => pathOf(message) === path)
    // Each new message has the order read anew.
    return <OrderNotice key={messages[0]!.id} path={path!} messages={messages} />
  })
}

/** `messages`: those about one order, the newest first. */
function OrderNotice({ path, messages }: { path: string; messages: InboxMessage[] }) {
  const message = messages[0]!
  const inbox = useInboxChanges()
  const { user } = useAuth()
  const { store_slug, invoice_number, scheduled_at, hours } = message.metadata!
  const { data: store } = useQuery({
    ...storeBrandingQuery(store_slug),
    refetchInterval: untilItComes,
  })
  const reading = useQuery({
    ...orderQueries.invoice(store?.id, String(invoice_number)),
    refetchOnMount: 'always',
    // Nobody is told that it was fetched.
    refetchInterval: (query) => {
      const { data } = query.state
      const isNews = data && !isCancelled(data.status) && orderNewsOf(data)
      return untilItComes(query) || (isNews ? soon() : false)
    },
  })
  useRefetchOnNews(reading)
  // What was read before the message came is the step before.
  const [toldAt] = useState(Date.now)
  const invoice = reading.dataUpdatedAt >= toldAt ? reading.data : undefined
  // Who was told that it is ready may be on the way.
  const isPutBack = message.metadata!.type === 'order_not_ready' && !hasEnded(invoice?.status)
  const putBack = { id: `order:${message.id}`, text: 'El pedido aún no está listo', isGood: false }
  // Once it has been put back, that it is ready is news again.
  const lastPutBack = useKnownMessages().find(
    (one) => one.metadata?.type === 'order_not_ready' && pathOf(one) === path,
  )
  // Its page says how far it is, once that has come: whoever leaves before still has to be told.
  const isCovered = useIsHidden()
  const isThere = useLocation().pathname === path.split('?')[0] && !isCovered
  const isInSight = isThere && invoice !== undefined
  const news = invoice && !isInSight ? (orderNewsOf(invoice) ?? (isPutBack ? putBack : null)) : null
  const markRead = () => messages.forEach(({ id }) => void inbox.markRead(id))
  const noteInSight = useEffectEvent(markRead)
  useEffect(() => (isInSight ? onceShown(noteInSight) : undefined), [isInSight])
  const number = `#${formatInvoiceNumber(invoice_number)}`
  // Who took it down in the field has many, and only the staff are told whose account it is.
  const isOthers = invoice?.customer_id !== undefined && invoice?.customer_id !== user?.id
  const buyer = isOthers && invoice && buyerOf(invoice)
  // The invoice has lost its hour by then, and they may have several. "Hoy" would be read tomorrow.
  const times = (hours ?? [scheduled_at]).map(momentInVenezuela).join(' y el ')
  const due = news && !news.isGood && scheduled_at && `para el ${times}`
  useNews(
    news && {
      id: news.id + (lastPutBack?.id ?? ''),
      // The message that tells of it may still be on its way.
      text: doneWith(news.text, invoice?.store_name, number, buyer, due),
      tone: news.isGood ? 'success' : 'error',
      // Behind typed work it is still to be seen, and the next one's page would take its place.
      onShow: () => goTo(path) && !isDialogTypedInto(),
      // Its earlier steps are over, too.
      onShown: markRead,
    },
  )
  return null
}
