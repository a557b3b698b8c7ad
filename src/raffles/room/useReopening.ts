import { use, useEffect, useEffectEvent, useRef } from 'react'
import { lookNowAndThen } from '@/core/net/polling'
import { appQueryClient } from '@/core/net/queryClient'
import { OverThePage } from '@/core/screens/overThePage'
import { useAuth } from '@/core/session/session'
import { toast } from '@/ui/overlays/toast'
import { takenByOthers } from '../board/numberStates'
import { openPurchaseOf } from '../purchase/openPurchase'
import { isPaidOutside } from '../purchase/prices'
import { RENEW_EVERY_MS } from '../purchase/useHeldNumbers'
import type { KeptEntries } from '../purchase/useKeptEntries'
import { roomQueries } from '../roomQueries'
import type { RoomPile } from './dialogs'
import { useRoomSelection } from './SelectionScope'
import type { Room } from './useRaffleRoom'
import { RUN } from './useSelection'

/**
 * Goes on with a purchase that was open when the phone dropped the page, however late if its buyer
 * may have paid at the bank. If the raffle has ended, it says whom to ask for that money.
 */
export function useReopening(
  { raffle, userNumbers }: Room,
  dialogs: RoomPile,
  entries: KeptEntries,
) {
  const { code, status } = raffle
  const { reserve, renew } = useRoomSelection()
  const { user } = useAuth()
  const { isCovered } = use(OverThePage)
  const isDue = useRef(true)
  const reopen = useEffectEvent(async () => {
    if (!isDue.current) return
    const { read, readLast, write } = openPurchaseOf(code)
    // While the buyer is buying Fires for it, the numbers are only renewed: that takes longer than
    // a reservation lasts.
    if (isCovered) return void renew(read()?.numbers ?? [])
    isDue.current = false
    const last = readLast()
    if (!last) return
    // Numbers that the buyer may have paid for at the bank, but hasn't requested.
    const missed = isPaidOutside(raffle)
      ? last.numbers.filter((idx) => !userNumbers.includes(idx))
      : []
    if (status !== 'active') {
      if (missed.length > 0) dialogs.openOver('purchase', missed)
      return
    }
    const board = appQueryClient.getQueryData(roomQueries.numbers(code).queryKey) ?? []
    const numbers = read()?.numbers ?? missed
    const refused =
      numbers.length > 0 ? await reserve(numbers, takenByOthers(board, user?.id)) : undefined
    if (numbers.every((idx) => refused?.includes(idx) && userNumbers.includes(idx))) {
      // The purchase went through just before the page was dropped. Its reference must not pay for
      // other numbers.
      write(null)
      entries.forget()
      if (refused) toast.success(`Tu compra ya había llegado: ${numbers.join(', ')}`, RUN)
    }
  })
  useEffect(() => {
    void reopen()
    return lookNowAndThen(() => void reopen(), RENEW_EVERY_MS)
  }, [isCovered])
}
