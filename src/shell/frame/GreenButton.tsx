import { useQuery } from '@tanstack/react-query'
import { type KeyboardEvent, useEffect, useRef } from 'react'
import { useLocation } from 'react-router'
import { mediaUrlVersioned } from '@/core/links/media'
import { storeSection } from '@/core/links/paths'
import { usePresenceStats } from '@/core/net/socket'
import { storeBrandingQuery } from '@/store/storeBranding'
import { frameQueries } from '../queries'

const HOLD_MS = 1000
const APP_LOGO = '/logo.ico'

/** How many people are online: live from the socket, else as the platform last counted. */
function useOnlineCount(): number {
  const presenceStats = usePresenceStats()
  const { data: stats } = useQuery(frameQueries.publicStats)
  return typeof presenceStats?.onlineNow === 'number'
    ? presenceStats.onlineNow
    : (stats?.users?.onlineNow ?? 0)
}

/** The logo of the store in the address, else the application's own. */
function useLogo(): { src: string; alt: string } {
  const { pathname } = useLocation()
  const slug = storeSection(pathname)?.slug
  const { data: store } = useQuery(storeBrandingQuery(slug))
  return {
    src: store?.logo_url
      ? mediaUrlVersioned(store.logo_url, store.updated_at || store.id || slug)
      : APP_LOGO,
    alt: store?.name ? `Logo de ${store.name}` : 'QOR Logo',
  }
}

/** The green button: a press runs the action that the user has chosen, holding it offers others. */
export function GreenButton({
  sign,
  onPress,
  onHold,
}: {
  sign: string
  onPress: () => void
  /** Absent for visitors. */
  onHold?: () => void
}) {
  const online = useOnlineCount()
  const logo = useLogo()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const wasHeld = useRef(false)

  const stopHold = () => clearTimeout(timer.current)
  const startHold = () => {
    stopHold()
    wasHeld.current = false
    if (!onHold) return
    timer.current = setTimeout(() => {
      wasHeld.current = true
      onHold()
    }, HOLD_MS)
  }
  /** A key can't be held like a finger, so "down" opens the menu, as on other buttons. */
  const openByKey = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown' || !onHold) return
    event.preventDefault()
    onHold()
  }
  const press = () => {
    // After a long press, the click that ends it does nothing.
    if (wasHeld.current) wasHeld.current = false
    else onPress()
  }
  useEffect(() => () => clearTimeout(timer.current), [])

  return (
    <button
      type="button"
      title="Botón principal QOR y usuarios conectados"
      onPointerDown={startHold}
      onPointerUp={stopHold}
      onPointerLeave={stopHold}
      onPointerCancel={stopHold}
      onContextMenu={(event) => event.preventDefault()}
      onClick={press}
      onKeyDown={openByKey}
      className="flex h-11 shrink-0 touch-manipulation items-center gap-1.5 rounded-full border border-good/50 bg-good/15 pr-3 pl-1.5 font-semibold text-good select-none"
    >
      <img
        key={logo.src}
        src={logo.src}
        alt={logo.alt}
        draggable={false}
        onError={({ currentTarget }) => {
          if (!currentTarget.src.endsWith(APP_LOGO)) currentTarget.src = APP_LOGO
        }}
        className="size-8 rounded-full object-cover"
      />
      <span aria-hidden>{sign}</span>
      <span className="@max-[calc(13.5rem+11ch)]:hidden">{online}</span>
    </button>
  )
}
