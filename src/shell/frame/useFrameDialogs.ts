import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation } from 'react-router'
import { paths } from '@/core/links/paths'
import { useDialogPile } from '@/core/screens/dialogPile'
import { isDialogTypedInto } from '@/core/screens/typedWork'
import { justSent } from '@/core/writes/mayBeOpen'
import { watchUncovering } from '@/ui/overlays/nextPage'
import { readBegunPurchase } from '@/wallet/begunPurchase'
import { begunWithdrawal } from '@/wallet/begunWithdrawal'
import type { WalletTab } from '@/wallet/records'
import { linkedDialog } from '../linkedDialogs'
import type { OpenPanels } from '../music/RateMusicOverlay'

/** The dialogs that the frame can open over any screen, with their payloads. */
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

/**
 * The dialogs with unfinished work, or with something that may have been sent, when the phone
 * closed the page.
 */
function whatWaits(pathname: string) {
  const waiting: ('cart' | 'send' | 'buy' | 'withdraw' | 'buy_experience' | 'ride')[] = []
  const ordered = justSent('purchase')
  // An order from a store's own page is shown there.
  if (ordered && (ordered.bulk || !pathname.startsWith(paths.store('')))) waiting.push('cart')
  if (justSent('transfer')) waiting.push('send')
  if (justSent('experience')) waiting.push('buy_experience')
  if (readBegunPurchase()) waiting.push('buy')
  if (begunWithdrawal.wasOpen() || justSent('withdrawal')) waiting.push('withdraw')
  if (justSent('ride')) waiting.push('ride')
  return waiting
}

/** The dialogs open over the page, by a press or by the address. */
export function useFrameDialogs() {
  const { pathname, search, key: visit } = useLocation()
  const linked = linkedDialog(new URLSearchParams(search))
  // Open from the start, so that screens know of it before they open anything themselves.
  const [first] = useState(() => linked ?? whatWaits(pathname)[0])
  const pile = useDialogPile<Payloads>(first)
  const [panels, setPanels] = useState(NO_PANELS)
  const [autoLocateToken, setAutoLocateToken] = useState(0)

  /**
   * While somebody types in a dialog, another one opens above it: a hidden form forgets its text,
   * and a ride for tomorrow would become one for now.
   */
  const openFromOutside = () => (isDialogTypedInto() ? pile.openOver : pile.open)

  // Every visit counts: a link to the address that is open opens its dialog again.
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
  // If the address has both `tab` and `open`, the history lies below the other dialog.
  const closeHistory = useEffectEvent(() => pile.close('history'))
  useEffect(() => watchUncovering(() => closeHistory()), [])
  const openWhatWaits = useEffectEvent(() => {
    for (const name of whatWaits(pathname)) pile.open(name)
    // The dialog that a link names comes on top, with the waiting ones right below.
    if (linked) pile.open(linked)
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the browser's storage is, too
  useEffect(() => openWhatWaits(), [])

  return {
    pile,
    /** Whether the address names a dialog. */
    isLinked: linked !== undefined,
    /** The calculator and the music player, which lie below the dialogs. */
    panels,
    openPanels: () => setPanels({ calculator: true, music: true }),
    closePanels: () => setPanels(NO_PANELS),
    autoLocateToken,
    /** Opens the current ride, or else the form for a new one. */
    openRideFromHere: () => {
      setAutoLocateToken(Date.now())
      // An open one may be covered by another dialog, which has to hide.
      if (pile.isOpen('ride')) pile.open('ride')
      else openFromOutside()('ride')
    },
  }
}

export type FrameDialogs = ReturnType<typeof useFrameDialogs>
