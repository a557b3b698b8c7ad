import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { formatAmount, wordFor } from '@/core/format'
import type { WireId } from '@/core/wire'
import type { Dashboard, DashboardTabId } from '@/store/dashboard'
import { orderQueries } from '@/store/orders/orderQueries'
import { awaitsAcceptance } from '@/store/orders/orderStatus'
import { cx } from '@/ui/cx'
import { TAB_CONTENTS } from '../tabContents'
import type { DashboardTab } from './tabs'

/** The tabs: a row of chips on a phone, a column beside the platform's rail on a desktop. */
export function TabBar({
  dashboard: { store, vesPerUsdt, goToTab },
  tabs,
  activeTab,
}: {
  dashboard: Dashboard
  tabs: readonly DashboardTab[]
  activeTab: DashboardTabId
}) {
  const bar = useRef<HTMLElement>(null)
  useEffect(() => {
    const chosen = bar.current?.querySelector<HTMLElement>('[aria-current]')
    if (!chosen || !bar.current) return
    bar.current.scrollLeft = chosen.offsetLeft - (bar.current.clientWidth - chosen.offsetWidth) / 2
  }, [activeTab])

  return (
    <div className="min-w-0 lg:w-54 print:hidden">
      <nav
        ref={bar}
        aria-label="Panel de tienda"
        className={cx(
          'no-scrollbar flex overflow-auto max-lg:relative max-lg:-mx-4 max-lg:gap-2 max-lg:px-4',
          'border-line lg:fixed lg:top-(--bar-top) lg:bottom-0 lg:left-(--rail) lg:w-60 lg:flex-col lg:gap-0.5 lg:border-r lg:px-3 lg:py-4',
        )}
      >
        {tabs.map(({ id, label, icon: Icon }) => (
          <button
            key={id}
            type="button"
            aria-current={id === activeTab ? 'page' : undefined}
            onPointerEnter={() => TAB_CONTENTS[id].preload()}
            onClick={() => goToTab(id)}
            className={cx(
              'relative flex min-h-11 shrink-0 items-center gap-2 font-semibold whitespace-nowrap -outline-offset-2 transition-colors duration-150',
              'max-lg:rounded-full max-lg:border max-lg:px-4 lg:min-h-10.5 lg:gap-3 lg:rounded-field lg:px-3',
              id === activeTab
                ? 'border-accent bg-accent text-on-accent lg:bg-accent/12 lg:text-accent'
                : 'border-line text-soft hover:text-ink max-lg:bg-raised lg:hover:bg-raised',
            )}
          >
            <Icon className="size-4.5 shrink-0 lg:size-5" />
            {label}
            {id === 'orders' && <WaitingOrders storeId={store.id} />}
          </button>
        ))}
        <p className="shrink-0 self-center px-3 text-note whitespace-nowrap text-faint lg:mt-auto lg:self-start lg:pt-4">
          BCV 1 USD = {vesPerUsdt ? `${formatAmount(vesPerUsdt)} Bs` : 'sin tasa disponible'}
        </p>
      </nav>
    </div>
  )
}

/** An order that nobody has accepted yet shows from every tab. */
function WaitingOrders({ storeId }: { storeId: WireId }) {
  const { data: orders } = useQuery(orderQueries.active(storeId))
  const count = orders?.filter(awaitsAcceptance).length
  if (!count) return null
  return (
    <span className="ml-auto grid h-5 min-w-5 place-items-center rounded-full bg-coin px-1.5 text-note font-bold text-panel">
      {count}
      <span className="sr-only"> {wordFor(count, 'nuevo')}</span>
    </span>
  )
}
