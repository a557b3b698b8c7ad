import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation } from 'react-router'
import { paths } from '@/core/links/paths'
import { useDialogPile } from '@/core/screens/dialogPile'
import { isDialogTypedInto } from '@/core/screens/typedWork'
import { justSent } from '@/core/writes/mayBeOpen'
import { watchUncovering } from '@/ui/overlays/closeRequests'
import { readBegunPurchase } from '@/wallet/begunPurchase'
import { begunWithdrawal } from '@/wallet/begunWithdrawal'
import type { WalletTab } from '@/wallet/records'
import { linkedDialog } from '../linkedDialogs'
import type { OpenPanels } from '../music/RateMusicOverlay'

/** The dialogs that the frame can show over any screen. */
interface Payloads {
  push: void
  history: WalletTab
  send: void
  /** A transfer to a scanned address. */
  send_to: string
  buy: void
  receive: void
  withdraw: void
  experience: void
  buy_experience: void
  qr_pay: void
  green_menu: void
  ride: void
  cart: void
  accounts: void
}

const NO_PANELS: OpenPanels = { calculator: false, music: false }

/** What somebody was in the middle of when their phone dropped the page, or may have sent. */
function whatWaits(pathname: string) {
  const waiting: ('cart' | 'send' | 'buy' | 'withdraw' | 'buy_experience' | 'ride')[] = []
  const ordered = justSent<{ bulk?: object }>('purchase')
  // What was ordered on a store's own page waits there, too.
  if (ordered && (ordered.bulk || !pathname.startsWith(paths.store('')))) waiting.push('cart')
  if (justSent('transfer')) waiting.push('send')
  if (justSent('experience')) waiting.push('buy_experience')
  if (readBegunPurchase()) waiting.push('buy')
  if (begunWithdrawal.wasOpen() || justSent('withdrawal')) waiting.push('withdraw')
  if (justSent('ride')) waiting.push('ride')
  return waiting
}

/** What is open over the page, by a press or by the address. */
export function useFrameDialogs() {
  const { pathname, search, key: visit } = useLocation()
  const linked = linkedDialog(new URLSearchParams(search))
  // Known to the screens before they open anything themselves.
  const [first] = useState(() => linked ?? whatWaits(pathname)[0])
  const pile = useDialogPile<Payloads>(first)
  const [panels, setPanels] = useState(NO_PANELS)
  const [autoLocateToken, setAutoLocateToken] = useState(0)

  /**
   * News may come while somebody types: a form that hides forgets it, and a withdrawal would go to the
   * profile's account, or a ride for tomorrow be one for now.
   */
  const openFromOutside = () => (isDialogTypedInto() ? pile.openOver : pile.open)

  // Every visit counts, so that a link to the address already shown opens its dialog again.
  const openFromAddress = useEffectEvent(() => {
    const params = new URLSearchParams(search)
    const tab = params.get('tab')
    const open = openFromOutside()
    if (tab === 'fires' || tab === 'coins') open('history', tab)
    if (linked) open(linked)
    if (params.get('open') === 'bcv_calculator') setPanels({ calculator: true, music: false })
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the address is outside React's state
  useEffect(() => openFromAddress(), [visit, search])
  // An address with `tab` and `open` lays it below the other one.
  const closeHistory = useEffectEvent(() => pile.close('history'))
  useEffect(() => watchUncovering(() => closeHistory()), [])
  const openWhatWaits = useEffectEvent(() => {
    for (const name of whatWaits(pathname)) pile.open(name)
    // Whoever follows a link wants that first. What waits lies right below.
    if (linked) pile.open(linked)
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the browser's storage is, too
  useEffect(() => openWhatWaits(), [])

  return {
    pile,
    /** The address names one of them. */
    isLinked: linked !== undefined,
    /** The calculator and the music player, which lie below the pile. */
    panels,
    openPanels: () => setPanels({ calculator: true, music: true }),
    closePanels: () => setPanels(NO_PANELS),
    autoLocateToken,
    /** The ride under way, else the form for one that begins here. */
    openRideFromHere: () => {
      setAutoLocateToken(Date.now())
      // Open already, it may lie below another one, which has to hide.
      if (pile.isOpen('ride')) pile.open('ride')
      else openFromOutside()('ride')
    },
  }
}

export type FrameDialogs = ReturnType<typeof useFrameDialogs>
