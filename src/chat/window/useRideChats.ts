import { useEffect, useRef, useState } from 'react'
import { callFromHidden } from '@/core/device/callFromHidden'
import { like, rowsOf } from '@/core/kept'
import { paths } from '@/core/links/paths'
import { lookNowAndThen } from '@/core/net/polling'
import { useSocket, useSocketEvent } from '@/core/net/socket'
import { privateDraft } from '@/core/session/privateDraft'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import type { TransportRequest } from '@/transport/records'
import { companionOn } from '@/transport/riders'
import { addLine, authorOf, historyLines, lineKey, timeOf } from '../messages/lines'
import type { SocketLines } from '../messages/useSocketLines'
import type { ChatMessageRecord } from '../records'
import { ridesWithChat } from './whichChat'

const UNREAD: SocketLines = { lines: [], readOn: undefined }
const idsOf = (rides: TransportRequest[]) => rides.map(({ id }) => id).join()

/**
 * Lines from the last minutes before the arrival stay news: a passenger may write about a
 * forgotten bag before the arrival is marked.
 */
const GETTING_OFF_MS = 5 * 60_000

/** Whether a line is from before passenger and driver met. One like "Ya estoy abajo" is old news then. */
const isPast = (line: ChatMessageRecord, ride: TransportRequest | undefined): boolean =>
  (ride?.status === 'delivered_pending' || ride?.status === 'completed') &&
  Date.parse(timeOf(line) ?? '') < Date.parse(ride.driver_seen_at ?? '') - GETTING_OFF_MS

/** A line of a ride that was shown here. The newest two of each ride are kept. */
interface SeenLine {
  requestId: string
  key: string
}
const seenLines = () =>
  privateDraft('left:ride-chats-seen', rowsOf(like<SeenLine>({ requestId: '', key: '' })))
/** Enough for a driver who has taken rides for a whole week. */
const LINES_KEPT = 60

/** Notes the newest of the ride's `lines` as seen. Returns a function that tells whether a line was seen. */
function useSeenLines(rideId: string | undefined, lines: ChatMessageRecord[]) {
  'use no memo'
  const [seen, setSeen] = useState(() => seenLines().read() ?? [])
  const isSeen = (line: ChatMessageRecord) => seen.some(({ key }) => key === lineKey(line))
  const newest = lines.at(-1)
  if (rideId && newest && !isSeen(newest)) {
    // The ride's last known line stays in the list, too. Otherwise two windows, one of them
    // offline, would replace each other's newest line for ever.
    const before = seen.find(({ requestId }) => requestId === rideId)
    const others = seen.filter((line) => line === before || line.requestId !== rideId)
    setSeen([{ requestId: rideId, key: lineKey(newest) }, ...others].slice(0, LINES_KEPT))
  }
  // Kept for a reload, so that read lines don't call again. While the page is hidden nothing is
  // written: the phone may drop it before its owner has looked.
  const kept = useRef(seen)
  useEffect(() => {
    const keep = () => {
      // An unchanged list isn't written: that would undo what another tab has added.
      if (document.hidden || seen === kept.current) return
      seenLines().write((kept.current = seen))
    }
    keep()
    return lookNowAndThen(keep)
  }, [seen])
  useEffect(() => seenLines().follow((theirs) => setSeen((kept.current = theirs))), [])
  return isSeen
}

/**
 * The chats of the user's rides, each followed as long as its ride lasts. `open` is the one
 * whose chat is open: while it is in sight, nothing in it is news.
 */
export function useRideChats(
  listed: TransportRequest[],
  open?: { rideId: string | undefined; isInSight: boolean },
) {
  // Not memoised, for the same reason as `UnifiedChat`.
  'use no memo'
  const { user } = useAuth()
  const { socket } = useSocket()
  const talksOf = (some: TransportRequest[]) => (user ? ridesWithChat(some, user.id) : [])
  const ongoing = talksOf(listed)
  const [followed, follow] = useState(ongoing)
  const ended = talksOf(followed).filter(({ id }) => !ongoing.some((one) => one.id === id))
  const rides = [...ongoing, ...ended]
  const shownId = open?.isInSight ? open.rideId : undefined
  const [chats, setChats] = useState<Partial<Record<string, SocketLines>>>({})
  const chatOf = (id: string) => chats[id] ?? UNREAD

  const isSeen = useSeenLines(shownId, shownId ? chatOf(shownId).lines : [])
  const isOwn = (line: ChatMessageRecord) => sameId(authorOf(line), user?.id)
  const callTo = (ride: TransportRequest, line: ChatMessageRecord) => {
    if (isOwn(line)) return
    const news = `${companionOn(ride, user?.id)} te escribió sobre el viaje`
    callFromHidden(user?.id, news, paths.transportRequest(ride.id))
  }

  const [writtenIn, noteWriting] = useState<string>()
  /**
   * The ride that a line belongs to. If the line doesn't name it, its author tells; for an own
   * line, it is the ride where the user wrote last.
   */
  const rideOf = (line: ChatMessageRecord) => {
    if (line.requestId) return rides.find(({ id }) => sameId(id, line.requestId))
    const isTalk = isOwn(line)
      ? ({ id }: TransportRequest) => id === writtenIn
      : ({ requester_user_id, driver_user_id }: TransportRequest) =>
          [requester_user_id, driver_user_id].some((id) => sameId(id, authorOf(line)))
    return rides.find(isTalk) ?? rides[0]
  }

  // The chats are joined one after the other, because an empty history doesn't say whose it is.
  const isRead = ({ id }: TransportRequest) => chatOf(id).readOn !== undefined
  // Ended rides come last: they may have one more line, but must not hold up the others.
  const unread = (ongoing.every(isRead) ? ended : ongoing).filter((ride) => !isRead(ride))
  const [askedId, setAskedId] = useState<string>()
  // The ride whose history is on its way, even if another one is first by now.
  const asked = unread.find(({ id }) => id === askedId) ?? unread[0]
  if (asked && asked.id !== askedId) setAskedId(asked.id)
  useSocketEvent('transport:history', (payload) => {
    const read = { lines: historyLines(payload), readOn: socket?.id }
    // It may have been written while this device was offline, or didn't know the ride yet.
    const missed = read.lines.at(-1)
    // If the ride that was asked about has ended meanwhile, its history must not go to the next ride.
    const ride = missed?.requestId ? rideOf(missed) : asked
    if (!ride) return
    const { lines } = chatOf(ride.id)
    if (missed && !isSeen(missed) && addLine(lines, missed) !== lines) callTo(ride, missed)
    setChats((held) => ({ ...held, [ride.id]: read }))
  })
  useSocketEvent('disconnect', () =>
    setChats((held) =>
      Object.fromEntries(
        Object.entries(held).map(([id, chat]) => [id, { ...UNREAD, lines: chat!.lines }]),
      ),
    ),
  )

  useSocketEvent('transport:chat_message', (line: ChatMessageRecord | null) => {
    const ride = line && rideOf(line)
    if (!ride) return
    const { id } = ride
    callTo(ride, line)
    setChats((held) => {
      const chat = held[id] ?? UNREAD
      return { ...held, [id]: { ...chat, lines: addLine(chat.lines, line) } }
    })
  })

  /** What the other person has written since the user last looked or answered, or since the two met. */
  const newsIn = ({ id }: TransportRequest) => {
    const { lines } = chatOf(id)
    const now = listed.find((one) => one.id === id)
    // An own line answers all before it, except one written here: that may have crossed with the
    // other person's.
    const isAnswer = (line: ChatMessageRecord) => isOwn(line) && id !== writtenIn
    const isOver = (line: ChatMessageRecord) => isAnswer(line) || isSeen(line) || isPast(line, now)
    return lines.slice(lines.findLastIndex(isOver) + 1).filter((line) => !isOwn(line))
  }
  const hasNews = (ride: TransportRequest) => newsIn(ride).length > 0

  // An ended ride stays until its last lines are read, which may be about a forgotten bag or why nobody
  // comes. It also stays while its chat is open, so that whoever is typing doesn't go on in another ride's.
  const isNeeded = (ride: TransportRequest) =>
    ride.id === open?.rideId || !isRead(ride) || hasNews(ride)
  const stillFollowed = [...ongoing, ...ended.filter(isNeeded)]
  if (idsOf(stillFollowed) !== idsOf(followed)) follow(stillFollowed)

  return {
    ongoing,
    /** Includes ended rides, as long as their chat is needed. */
    rides,
    shownId,
    chatOf,
    newsIn,
    /** The rides whose chat the user must be in. */
    joined: rides.filter((ride) => ride === asked || isRead(ride)),
    hasNews,
    noteWriting,
  }
}

export type RideChats = ReturnType<typeof useRideChats>
