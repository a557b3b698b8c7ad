import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { callFromHidden } from '@/core/device/callFromHidden'
import { goTo, uncoverPage } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { untilAnswered } from '@/core/net/queryClient'
import { readAhead } from '@/core/net/readAhead'
import { useReconnection, useSocket, useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import type { ArenaMatchOffer, ArenaQueueStatus, TeamSizeName } from '../matchRecords'
import { alertFailure } from '../play/alertFailure'
import { arenaQueries, isArenaRoom } from './queries'
import { joinQueue, leaveQueue, leaveQueueWithThePage, leaveRoom, readQueue } from './queueCalls'

const OFFER_SECONDS = 30
/**
 * A search that is older than this isn't continued on opening the page: the player has forgotten
 * it, and a match would begin by surprise.
 */
const FORGOTTEN_SECONDS = 60

interface Search {
  mode: TeamSizeName
  /** In ms, like `endsAt`. */
  since: number
  /** Set after a match that another player didn't accept. */
  isAgain?: boolean
}

export interface ShownOffer extends ArenaMatchOffer {
  timeoutSeconds: number
  endsAt: number
  accepted: number
}

const shown = ({ timeoutSeconds = OFFER_SECONDS, ...offer }: ArenaMatchOffer): ShownOffer => ({
  ...offer,
  timeoutSeconds,
  endsAt: Date.now() + timeoutSeconds * 1000,
  accepted: 0,
})

/** From the button of a queue to a room. The queue itself is on the back end. */
export function useMatchmaking() {
  const userId = useAuth().user?.id
  const { socket } = useSocket()
  const [search, setSearch] = useState<Search | null>(null)
  const [offer, setOffer] = useState<ShownOffer | null>(null)
  const [heldRoom, setHeldRoom] = useState<{ code: string; message: string } | null>(null)
  const lastMode = useRef<TeamSizeName>('1v1')
  /**
   * Counts presses and events. The answer to a read that began before the last of them is out of
   * date.
   */
  const changes = useRef(0)
  const isSearching = search !== null

  const searchIn = (mode: TeamSizeName, elapsedSeconds = 0, isAgain = false) => {
    lastMode.current = mode
    setSearch({ mode, since: Date.now() - elapsedSeconds * 1000, isAgain })
  }
  const stopSearching = () => {
    changes.current++
    setSearch(null)
  }

  const start = (mode: TeamSizeName) => {
    const own = ++changes.current
    searchIn(mode)
    const isCurrent = () => own === changes.current
    joinQueue(mode).then(
      ({ success, message, roomCode }) => {
        if (success) return
        if (isCurrent()) setSearch(null)
        if (roomCode) setHeldRoom({ code: roomCode, message: message ?? '' })
        window.alert(message || 'No se pudo unir a la cola')
      },
      (failure: unknown) => {
        if (isCurrent()) setSearch(null)
        alertFailure(failure, 'Error buscando partida')
      },
    )
  }
  const cancel = () => {
    void leaveQueue()
    stopSearching()
  }

  const answer = (event: 'match-accepted' | 'match-declined') =>
    socket?.emit(`moba:${event}`, { matchGroupId: offer?.matchGroupId, userId })
  const accept = () => void answer('match-accepted')
  const decline = () => {
    answer('match-declined')
    changes.current++
    setOffer(null)
  }
  const leaveHeldRoom = () => {
    if (!heldRoom) return
    setHeldRoom(null)
    void leaveRoom(heldRoom.code)
  }

  const countAccepted = () => setOffer((held) => held && { ...held, accepted: held.accepted + 1 })
  useSocketEvent('moba:match-found', (found: ArenaMatchOffer) => {
    stopSearching()
    setOffer(shown(found))
    callFromHidden(userId, 'Encontramos tu partida: acéptala antes de que se pase', paths.arena)
    // Closes the chat, which covers the offer: it lapses without a word.
    uncoverPage()
  })
  useSocketEvent('moba:match-player-accepted', countAccepted)
  useSocketEvent('moba:match-accept-ack', ({ success }: { success?: boolean }) => {
    if (success) countAccepted()
  })
  useSocketEvent('moba:match-ready', ({ roomCode }: { roomCode: string }) => {
    setOffer(null)
    const path = paths.arenaRoom(roomCode)
    // Calls players who have put the phone away after accepting: the others wait for them in the
    // room.
    callFromHidden(userId, `Te esperan en la sala ${roomCode} de Dizurede Zezad`, path)
    goTo(path)
  })

  const onStatus = (status: ArenaQueueStatus) => {
    const { inQueue, matchGroupId, mode = lastMode.current, players = 2 } = status
    if (inQueue && status.status === 'pending_acceptance' && matchGroupId) {
      setSearch(null)
      const found = shown({ matchGroupId, mode, players })
      setOffer((held) => (held?.matchGroupId === matchGroupId ? held : found))
      return
    }
    setOffer(null)
    const { elapsedSeconds = 0 } = status
    if (inQueue && elapsedSeconds < FORGOTTEN_SECONDS) return searchIn(mode, elapsedSeconds)
    if (inQueue) void leaveQueue()
    setSearch(null)
  }
  const look = () => {
    const before = changes.current
    readQueue()
      .then((status) => before === changes.current && onStatus(status))
      .catch(() => null)
    // Offers the way back to a player who has left a match by mistake, or by closing the page.
    void readAhead({ ...arenaQueries.ownRooms, retry: untilAnswered }).then((rooms) => {
      const code = rooms?.find(isArenaRoom)?.code
      if (!code || before !== changes.current) return
      setHeldRoom({ code, message: `Ya tienes una sala activa: ${code}` })
    })
  }
  const lookOnce = useEffectEvent(look)
  useEffect(() => lookOnce(), [])
  // Offers may have come or ended while the connection was lost.
  useReconnection(look)
  useSocketEvent(
    'moba:match-cancelled',
    ({ mode, requeued }: { mode?: TeamSizeName; requeued?: boolean }) => {
      changes.current++
      setOffer(null)
      if (requeued) searchIn(mode ?? offer?.mode ?? lastMode.current, 0, true)
      // The player may have left the queue on another page.
      else look()
    },
  )

  useEffect(() => {
    if (isSearching) return leaveQueueWithThePage()
  }, [isSearching])
  const onClosing = useEffectEvent(() => {
    if (isSearching) void leaveQueue()
  })
  useEffect(() => () => onClosing(), [])

  return { search, offer, heldRoom, start, cancel, accept, decline, leaveHeldRoom }
}

export type Matchmaking = ReturnType<typeof useMatchmaking>
