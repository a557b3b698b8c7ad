import { useQuery } from '@tanstack/react-query'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { frameQueries } from '../queries'

const InDock = lazyPart(() => import('./BingoReturnButton').then((m) => m.BingoReturnButton))
const InBar = lazyPart(() => import('./BingoReturnButton').then((m) => m.BingoReturnEntry))

/**
 * Leads back to a bingo room that the user has left. Few have one, so the code loads only for them.
 */
export function BingoReturn({ isInBar = false }) {
  const { data: rooms = [] } = useQuery(frameQueries.bingoRooms(useAuth().user?.id))
  return rooms.length > 0 && <Extra>{isInBar ? <InBar /> : <InDock />}</Extra>
}
