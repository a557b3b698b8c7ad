/*
 * Renders the tab buttons, the count of waiting orders and the exchange rate, and keeps the chosen
 * tab in view. A click goes to goToTab, and the new activeTab comes back as a prop, which moves
 * aria-current. The scroll effect then finds the chosen tab and the orders mark by their
 * attributes in the DOM, so aria-current and data-waiting must stay on these elements.
 */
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

/**
 * The dashboard's tabs: a row of chips on a phone, a column on larger screens. On a tablet the column is
 * narrow, to leave room for the tables.
 */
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
  // Runs when the tab changes and not when the order count does, so newly arrived orders do not
  // move the row under the user's finger.
  useEffect(() => {
    const frame = bar.current
    const chosen = frame?.querySelector<HTMLElement>('[aria-current]')
    // Nothing is chosen when activeTab is not among the tabs given, and the scroll position then
    // stays.
    if (!frame || !chosen) return
    // The mark for waiting orders covers one edge of the row, so the chosen tab is centred in the rest.
    const orders = frame.querySelector('[data-waiting]')?.closest('button')
    // The orders tab sticks to an edge just while it has waiting orders and is not the chosen one.
    // Otherwise it covers nothing.
    const covered = orders && orders !== chosen ? orders.offsetWidth : 0
    const isBefore =
      orders && orders.compareDocumentPosition(chosen) & Node.DOCUMENT_POSITION_FOLLOWING
    // Middle of the uncovered part. In a row 360 wide with an orders tab of 100 before the chosen
    // one, it is (360 + 100) / 2 = 230; with the orders tab after it, 130.
    const middle = (frame.clientWidth + (isBefore ? covered : -covered)) / 2
    // Offsets count from the nav, which is positioned at both screen sizes. A tab at 400 with
    // width 80 has its centre at 440, so with a middle of 230 the row scrolls to 210.
    frame.scrollLeft = chosen.offsetLeft + chosen.offsetWidth / 2 - middle
    // Scrolls no further than needed, as the column must not move under the pointer.
    const below = chosen.offsetTop + chosen.offsetHeight - frame.clientHeight
    // In a column 500 high, a tab at 600 with height 44 gives below = 144, and scrolling from 0
    // stops at 144, where its lower edge just shows. A tab above the view wins through the outer
    // min, and a visible tab leaves the position as it is.
    frame.scrollTop = Math.min(chosen.offsetTop, Math.max(frame.scrollTop, below))
  }, [activeTab])

  return (
    <div className="min-w-0 lg:w-16 xl:w-54 print:hidden">
      <nav
        ref={bar}
        aria-label="Panel de tienda"
        className={cx(
          'no-scrollbar flex overflow-auto max-lg:relative max-lg:-mx-4 max-lg:gap-2 max-lg:px-4',
          'border-line lg:fixed lg:top-(--bar-top) lg:bottom-0 lg:left-(--rail) lg:w-22 lg:flex-col lg:gap-0.5 lg:border-r lg:px-1.5 lg:py-3 xl:w-60 xl:px-3 xl:py-4',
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
              'relative flex min-h-11 shrink-0 items-center gap-2 font-semibold -outline-offset-2 transition-colors duration-150',
              'max-lg:rounded-full max-lg:border max-lg:px-4 max-lg:whitespace-nowrap lg:rounded-field',
              'lg:max-xl:min-h-13 lg:max-xl:flex-col lg:max-xl:justify-center lg:max-xl:gap-1 lg:max-xl:py-1.5 lg:max-xl:text-[0.6875rem] lg:max-xl:leading-tight',
              'xl:min-h-10.5 xl:gap-3 xl:px-3 xl:whitespace-nowrap',
              id === activeTab
                ? 'border-accent bg-accent text-on-accent lg:bg-accent/12 lg:text-accent'
                : // Orders that wait stay in sight at the row's edge.
                  'border-line text-soft hover:text-ink max-lg:bg-raised max-lg:has-data-waiting:sticky max-lg:has-data-waiting:inset-x-0 max-lg:has-data-waiting:z-1 max-lg:has-data-waiting:ring-4 max-lg:has-data-waiting:ring-base lg:hover:bg-raised',
            )}
          >
            <Icon className="size-4.5 shrink-0 lg:size-5" />
            {label}
            {id === 'orders' && <WaitingOrders storeId={store.id} />}
          </button>
        ))}
        <p className="shrink-0 self-center px-3 text-note whitespace-nowrap text-faint lg:mt-auto lg:pt-4 lg:max-xl:px-0 lg:max-xl:text-center lg:max-xl:text-[0.6875rem] lg:max-xl:whitespace-normal xl:self-start">
          BCV 1 USD = {vesPerUsdt ? `${formatAmount(vesPerUsdt)} Bs` : 'sin tasa disponible'}
        </p>
      </nav>
    </div>
  )
}

/** How many orders wait to be accepted. Every tab shows it. */
function WaitingOrders({ storeId }: { storeId: WireId }) {
  // No mark appears while the orders load or when none wait. The button's sticky style and the
  // scroll effect both depend on the mark being absent then.
  const { data: orders } = useQuery(orderQueries.active(storeId))
  const count = orders?.filter(awaitsAcceptance).length
  if (!count) return null
  return (
    <span
      data-waiting
      className="lg:max-xl:absolute lg:max-xl:top-0.5 lg:max-xl:left-1/2 lg:max-xl:ml-1.5 ml-auto grid h-5 min-w-5 place-items-center rounded-full bg-coin px-1.5 text-note font-bold text-panel"
    >
      {count}
      <span className="sr-only"> {wordFor(count, 'nuevo')}</span>
    </span>
  )
}
