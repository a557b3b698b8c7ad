import { useQuery } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { storeSection } from '@/core/links/paths'
import { useNews } from '@/core/screens/news'
import { sameId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { useStoreOrderEvents } from '@/store/orders/liveOrders'
import { orderQueries } from '@/store/orders/orderQueries'
import { namesOf } from '@/store/orders/orderStatus'
import { scheduleText } from '@/store/orders/schedule'
import { storeBrandingQuery } from '@/store/storeBranding'
import { pathOf } from '../inbox/messages'
import { tellsOfDriverGone } from '../inbox/urgent'
import { useInboxChanges } from '../inbox/useInbox'
import { useLiveNews } from '../inbox/useLiveNews'
import type { InboxMessage } from '../records'

/** Tells a store's staff on any page that an order waits for another driver, or for one of them. */
export function DriverGoneNotice() {
  return useLiveNews(tellsOfDriverGone).map((message) => (
    <DriverlessOrder key={message.id} message={message} />
  ))
}

function DriverlessOrder({ message }: { message: InboxMessage }) {
  const inbox = useInboxChanges()
  const navigate = useNavigate()
  const path = pathOf(message)
  const { data: store } = useQuery(storeBrandingQuery(storeSection(path ?? '')?.slug))
  const storeId = store?.id ?? ''
  const reading = useQuery({
    ...orderQueries.active(storeId),
    enabled: Boolean(store),
    staleTime: 0,
  })
  useStoreOrderEvents(storeId, () => void reading.refetch())
  const order = reading.data?.find(({ invoice_number }) =>
    sameId(invoice_number, message.metadata?.invoice_number),
  )
  // One that corrects another has no delivery of its own yet.
  const isDriverless = reading.isFetchedAfterMount && (order?.transport_status ?? 'open') === 'open'
  useNews(
    order && isDriverless
      ? {
          // Several may leave it, one after the other.
          id: `driver-gone:${message.id}`,
          text: doneWith(
            'Pedido sin transportista',
            ...namesOf(order),
            scheduleText(order).toLowerCase(),
          ),
          tone: 'error',
          onShow: () => {
            void inbox.markRead(message.id)
            void navigate(path!)
          },
        }
      : null,
  )
  return null
}
