import { useQuery } from '@tanstack/react-query'
import { useLocation } from 'react-router'
import { timeHere } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { goTo } from '@/core/device/arrivals'
import { storeSection } from '@/core/links/paths'
import { statusOf } from '@/core/net/failures'
import { untilItComes } from '@/core/net/polling'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { type News, SayNews } from '@/core/screens/news'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { useStoreOrderEvents } from '@/store/orders/liveOrders'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsAcceptance, awaitsDeliveryCheck, namesOf } from '@/store/orders/orderStatus'
import { isWaitingForItsHour, scheduledTime, scheduleText } from '@/store/orders/schedule'
import { nameAmong, staffMembershipsQuery } from '@/store/people/staffMemberships'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { isAtTheDesk } from '@/store/people/staffRights'
import { storeBrandingQuery } from '@/store/storeBranding'
import { pathOf } from '../inbox/messages'
import { tellsDesk } from '../inbox/urgent'
import { useInboxChanges } from '../inbox/useInbox'
import { timesAgain, useLiveNews } from '../inbox/useLiveNews'
import { useMarkDone } from '../inbox/useMarkDone'
import type { InboxMessage } from '../records'
import { useIsAtCheckout } from './useIsAtCheckout'

interface Task {
  /** Whoever has a day off needn't hear of what a colleague sees to in this time. */
  patience: number
  /** The store's own screens that show it; of its dashboard, the tabs. */
  shownIn: string[]
  isOpen: (order: Order) => boolean
  /** In place of the message's title. */
  text?: string
  tone?: News['tone']
}

const MINUTE = 60_000

const NEW_ORDER: Task = {
  patience: 2 * MINUTE,
  // A till only shows it until somebody has looked, and no restaurant's accepts it there.
  shownIn: ['orders', 'kitchen'],
  isOpen: awaitsAcceptance,
  tone: 'success',
}
const DRIVER_GONE: Task = {
  patience: 0,
  shownIn: [],
  // One that corrects another has no delivery of its own yet.
  isOpen: ({ transport_status }) => (transport_status ?? 'open') === 'open',
  text: 'Pedido sin transportista',
  tone: 'error',
}
/** Mostly the buyer's yes comes first, or the driver with the cash. */
const BROUGHT: Task = {
  patience: 10 * MINUTE,
  shownIn: ['orders'],
  isOpen: awaitsDeliveryCheck,
  text: 'Entrega por verificar',
}

/** It was accepted days ago, and lies below all that has come since. */
const DUE: Task = {
  patience: 0,
  shownIn: [],
  isOpen: isWaitingForItsHour,
}

function taskOf({ metadata }: InboxMessage): Task {
  if (metadata?.type === 'order_due') return DUE
  if (metadata?.type === 'driver_gone') return DRIVER_GONE
  return metadata?.type === 'delivery_check' ? BROUGHT : NEW_ORDER
}

/** What is due by one hour comes as one message, and names the first: once that is begun, the others still wait. */
const isDueWith = (message: InboxMessage, order: Order): boolean => {
  const wait = Number(scheduledTime(order)) - Date.parse(message.created_at)
  // Many hand over what was ordered and leave it as it was: last week's waits for nobody.
  return taskOf(message) === DUE && DUE.isOpen(order) && wait > 0 && wait <= 60 * MINUTE
}

const slugOf = (message: InboxMessage) => storeSection(pathOf(message) ?? '')?.slug

/**
 * Tells a store's staff on any page that an order waits for them: nobody has accepted it, it has lost its
 * driver, its driver isn't paid until somebody verifies that it came, or its hour is near.
 */
export function DeskNewsNotice() {
  const now = useNow(30_000)
  const { pathname, search } = useLocation()
  const here = storeSection(pathname)
  // On a phone, the dashboard's other tabs have no room for the mark on "Pedidos".
  const screen =
    here?.section === 'dashboard' ? new URLSearchParams(search).get('tab') : here?.section
  const isDue = (message: InboxMessage) => {
    const { shownIn, patience } = taskOf(message)
    const isThere = here?.slug === slugOf(message)
    const isShown = isThere && shownIn.includes(screen ?? '')
    return !isShown && (patience === 0 || now - timeHere(message.created_at) > patience)
  }
  const due = useLiveNews(tellsDesk).filter(isDue)
  return [...new Set(due.map(slugOf))].map((slug) => {
    const messages = due.filter((message) => slugOf(message) === slug)
    // Each new message has the orders read anew.
    return slug && <StoreNews key={messages[0]!.id} {...{ slug, messages, now }} />
  })
}

function StoreNews({
  slug,
  messages,
  now,
}: {
  slug: string
  messages: InboxMessage[]
  now: number
}) {
  const inbox = useInboxChanges()
  const isAtCheckout = useIsAtCheckout()
  const { data: store } = useQuery({ ...storeBrandingQuery(slug), refetchInterval: untilItComes })
  const { data: jobs = [] } = useQuery(staffMembershipsQuery(useAuth().user?.id))
  const storeId = store?.id ?? ''
  const reading = useQuery({
    ...orderQueries.active(storeId),
    enabled: Boolean(store),
    staleTime: 0,
    refetchInterval: untilItComes,
  })
  // A message tells whoever has lost the job; what they had read of the store's orders would stay.
  useRefetchOnNews({ refetch: async () => store && reading.refetch() })
  // Who was at the desk may have another role by now: the till's still reads the orders.
  const staff = useStoreStaff(slug)
  const hasLeftDesk = staff.isSuccess && staff.isFetchedAfterMount && !isAtTheDesk(staff.data)
  const isRefused = hasLeftDesk || statusOf(reading.error) === 403
  const told = (reading.isFetchedAfterMount && !isRefused ? messages : []).flatMap((message) => {
    const number = message.metadata?.invoice_number
    const named = reading.data?.find(({ invoice_number }) => sameId(invoice_number, number))
    const isOver = !named || !taskOf(message).isOpen(named)
    const order = (isOver && reading.data?.find((one) => isDueWith(message, one))) || named
    return order ? { message, order } : []
  })
  useStoreOrderEvents(storeId, ({ orderId }) => {
    if (told.some(({ order }) => sameId(order.id, orderId))) void reading.refetch()
  })

  const open = told.filter(({ message, order }) => taskOf(message).isOpen(order))
  const isKnown = (reading.isSuccess || isRefused) && reading.isFetchedAfterMount
  // Somebody has seen to the others, or has to by now.
  useMarkDone(isKnown ? messages.filter((one) => !open.some((it) => it.message === one)) : [])
  // A meal without a driver gets cold; of the others, the newest stands for all.
  const newestOf = (task: Task) => open.find(({ message }) => taskOf(message) === task)
  const said = open.filter((one) => {
    const task = taskOf(one.message)
    return task === DRIVER_GONE || newestOf(task) === one
  })
  if (isAtCheckout) return null
  const storeName = store?.name ?? ''
  // Two branches of one name may both have a #21 of María's: the second notice would look like the first.
  const name = nameAmong(jobs, { store_slug: slug, store_name: storeName })
  return said.map(({ message, order }) => {
    const { text, tone } = taskOf(message)
    const news = {
      id: `desk:${message.id}:${timesAgain(message, now)}`,
      // Its reader may stand at the till of another store, which has a #21 of its own.
      text: doneWith(
        text ?? message.title.replace(storeName, () => name),
        text && name,
        ...namesOf(order),
        scheduleText(order).replace('P', 'p'),
      ),
      tone,
      onShow: () => goTo(pathOf(message)!),
      onShown: () => inbox.markSeen(message),
    }
    return <SayNews key={message.id} news={news} />
  })
}
