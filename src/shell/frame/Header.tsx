/*
 * Lays out the bar at the top of the frame: the quick action at one end, a place for a work header
 * in the middle, and rate, inbox and cart at the other. The viewer goes only to the quick action,
 * while the shared dialogs also serve the rate badge and open the cart.
 */
import { ShoppingBag } from 'lucide-react'
import { useEffect } from 'react'
import { useCart } from '@/storefront/CartProvider'
import { IconButton } from '@/ui/IconButton'
import { WorkHeaderPlace } from '@/ui/WorkHeader'
import { InboxButton } from '../inbox/InboxButton'
import { QuickAction } from './QuickAction'
import { RateBadge } from './RateBadge'
import type { FrameDialogs } from './useFrameDialogs'
import type { FrameUser } from './useFrameUser'

declare global {
  interface Window {
    /** Set while a store's dashboard shows: the inbox doesn't load by itself there. */
    __TQ_DISABLE_INBOX_PREFETCH__?: boolean
  }
}

export function Header({
  viewer,
  dialogs,
  isOnDashboard,
}: {
  viewer: FrameUser
  dialogs: FrameDialogs
  isOnDashboard: boolean
}) {
  const { totalItems } = useCart()
  // An effect runs only after the render, so the inbox button gets the same fact as a prop too.
  // The cleanup deletes the flag on leaving the dashboard or on unmounting; otherwise it would
  // outlast the dashboard.
  useEffect(() => {
    if (!isOnDashboard) return
    window.__TQ_DISABLE_INBOX_PREFETCH__ = true
    return () => {
      delete window.__TQ_DISABLE_INBOX_PREFETCH__
    }
  }, [isOnDashboard])

  return (
    // The Android application enlarges only the letters, so `ch` measures what still has room.
    <header className="@container sticky top-0 z-20 flex h-16 items-center bg-base/90 px-3 backdrop-blur sm:px-4 lg:-ml-(--rail) lg:px-6 low:static low:z-auto sideways:in-data-night:hidden print:hidden">
      <QuickAction {...{ viewer, dialogs }} />
      <WorkHeaderPlace />
      <div className="flex items-center gap-1.5 sm:gap-2">
        <RateBadge dialogs={dialogs} />
        <InboxButton disablePrefetch={isOnDashboard} />
        <IconButton
          label="Mi Bolso"
          icon={<ShoppingBag />}
          count={totalItems}
          onClick={() => dialogs.pile.open('cart')}
        />
      </div>
    </header>
  )
}
