import { useQuery } from '@tanstack/react-query'
import { useLocation, useNavigate } from 'react-router'
import { useNow } from '@/core/dates/countdown'
import { storeSection } from '@/core/links/paths'
import { type News, useNews } from '@/core/screens/news'
import { sameId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { useStoreOrderEvents } from '@/store/orders/liveOrders'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsAcceptance, namesOf } from '@/store/orders/orderStatus'
import { scheduleText } from '@/store/orders/schedule'
import { storeBrandingQuery } from '@/store/storeBranding'
import { pathOf } from '../inbox/messages'
import { tellsDesk } from '../inbox/urgent'
import { useInboxChanges } from '../inbox/useInbox'
import { useLiveNews } from '../inbox/useLiveNews'
import type { InboxMessage } from '../records'

/** By then somebody at the desk would have accepted it. */
const COLLEAGUES_MS = 2 * 60_000

const isDriverGone = ({ metadata }: InboxMessage) => metadata?.type === 'driver_gone'

/** One that corrects another has no delivery of its own yet. */
const isDriverless = ({ transport_status }: Order) => (transport_status ?? 'open') === 'open'

/**
 * Tells a store's staff on any page that an order waits for them: nobody has accepted it, or it has lost
 * its driver.
 */
export function DeskNewsNotice() {
  const now = useNow(30_000)
  const here = storeSection(useLocation().pathname)
  // Its own screens show what is new. Whoever has a day off needn't hear of what a colleague accepts,
  // nor read a store's orders for it.
  const isDue = (message: InboxMessage) => {
    if (isDriverGone(message)) return true
    const isAtWork =
      here?.slug === storeSection(pathOf(message) ?? '')?.slug &&
      /^(dashboard|pos|kitchen)$/.test(here?.section ?? '')
    return !isAtWork && now - Date.parse(message.created_at) > COLLEAGUES_MS
  }
  const due = useLiveNews(tellsDesk).filter(isDue)
  return [...new Set(due.map(pathOf))].map((path) => {
    const messages = due.filter((message) => pathOf(message) === path)
    // Each new message has the orders read anew.
    return path && <StoreNews key={messages[0]!.id} {...{ path, messages }} />
  })
}

function StoreNews({ path, messages }: { path: string; messages: InboxMessage[] }) {
  const inbox = useInboxChanges()
  const navigate = useNavigate()
  const { data: store } = useQuery(storeBrandingQuery(storeSection(path)?.slug))
  const storeId = store?.id ?? ''
  const reading = useQuery({
    ...orderQueries.active(storeId),
    enabled: Boolean(store),
    staleTime: 0,
  })
  const told = (reading.isFetchedAfterMount ? messages : []).flatMap((message) => {
    const number = message.metadata?.invoice_number
    const order = reading.data?.find(({ invoice_number }) => sameId(invoice_number, number))
    return order ? { message, order } : []
  })
  useStoreOrderEvents(storeId, ({ orderId }) => {
    if (told.some(({ order }) => sameId(order.id, orderId))) void reading.refetch()
  })

  const newest = told.find(
    ({ message, order }) => !isDriverGone(message) && awaitsAcceptance(order),
  )
  const driverless = told.filter(
    ({ message, order }) => isDriverGone(message) && isDriverless(order),
  )
  return [newest || [], driverless].flat().map(({ message, order }) => {
    const done = isDriverGone(message) ? 'Pedido sin transportista' : message.title
    const news: News = {
      id: `desk:${message.id}`,
      text: doneWith(done, ...namesOf(order), scheduleText(order).toLowerCase()),
      tone: isDriverGone(message) ? 'error' : 'success',
      onShow: () => {
        void inbox.markRead(message.id)
        void navigate(path)
      },
    }
    return <Said key={message.id} news={news} />
  })
}

function Said({ news }: { news: News }) {
  useNews(news)
  return null
}
