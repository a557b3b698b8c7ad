/*
 * Shows the user's first two orders in a profile section and opens the longer list in a dialog.
 * Both draw on the same query, whose limit lives here, so asking for more in the dialog changes
 * what the section reads, too. With `?tab=orders` in the address, the section is scrolled into
 * view and held there until the user acts.
 */
import { useQuery } from '@tanstack/react-query'
import { Package } from 'lucide-react'
import { useState } from 'react'
import { useSearchParams } from 'react-router'
import { formatUsd } from '@/core/format'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { lazyPart } from '@/core/screens/lazyPart'
import { stateText } from '@/store/stateText'
import { ListRow } from '@/ui/lists/List'
import { profileQueries } from '../queries'
import { Lines } from './Lines'
import { dueText, paymentText, storeText } from './rowTexts'
import { Summary } from './Summary'
import { useHeldInView } from './useHeldInView'

const MyOrdersModal = lazyPart(() => import('./MyOrdersModal').then((m) => m.MyOrdersModal))

/**
 * Both the first limit and the size of each further step: 20, then 40, then 60.
 */
const AT_ONCE = 20

export function MyOrders({ userId }: { userId: string }) {
  // Kept outside the dialog, so that a raised limit outlasts closing it.
  const [limit, setLimit] = useState(AT_ONCE)
  const orders = useQuery(profileQueries.orders(userId, limit))
  useRefetchOnNews(orders)
  const [params] = useSearchParams()
  const section = useHeldInView(params.get('tab') === 'orders')

  return (
    <Summary
      ref={section}
      icon={<Package />}
      title="Mis pedidos"
      read={orders}
      count={orders.data?.length ?? 0}
      failure="Error al cargar pedidos"
      empty="Aún no tienes pedidos registrados."
      all={(control) => (
        <MyOrdersModal
          {...control}
          orders={orders}
          limit={limit}
          onMore={() => setLimit(limit + AT_ONCE)}
        />
      )}
    >
      {orders.data?.slice(0, 2).map((order) => (
        <ListRow
          key={order.id}
          title={storeText(order)}
          note={
            <Lines
              of={[
                dueText(order),
                `Estado: ${stateText(order.status)}`,
                `Pago: ${paymentText(order)}`,
              ]}
            />
          }
          end={`${formatUsd(order.total_usdt)} USD`}
        />
      ))}
    </Summary>
  )
}
