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
import { ridesWithChat } from './places'

const UNREAD: SocketLines = { lines: [], readOn: undefined }
const idsOf = (rides: TransportRequest[]) => rides.map(({ id }) => id).join()

/** Whoever finds a bag in the car may write of it before they mark the arrival. */
const GETTING_OFF_MS = 5 * 60_000

/** Whether the two have ridden together since: "Ya estoy abajo" is over then. */
const isPast = (line: ChatMessageRecord, ride: TransportRequest | undefined): boolean =>
  (ride?.status === 'delivered_pending' || ride?.status === 'completed') &&
  Date.parse(timeOf(line) ?? '') < Date.parse(ride.driver_seen_at ?? '') - GETTING_OFF_MS

/** One of the newest two lines of a ride that were on screen here. */
interface SeenLine {
  requestId: string
  key: string
}
const seenLines = () =>
  privateDraft('left:ride-chats-seen', rowsOf(like<SeenLine>({ requestId: '', key: '' })))
/** A driver may have taken rides for the whole week. */
const LINES_KEPT = 60

/** Notes that the newest of the ride's `lines` is on screen. Gives the test of whether one has been. */
function useSeenLines(rideId: string | undefined, lines: ChatMessageRecord[]) {
  'use no memo'
  const [seen, setSeen] = useState(() => seenLines().read() ?? [])
  const isSeen = (line: ChatMessageRecord) => seen.some(({ key }) => key === lineKey(line))
  const newest = lines.at(-1)
  if (rideId && newest && !isSeen(newest)) {
    // With the one before: beside a window whose line is dead, each would for ever put its own newest first.
    const before = seen.find(({ requestId }) => requestId === rideId)
    const others = seen.filter((line) => line === before || line.requestId !== rideId)
    setSeen([{ requestId: rideId, key: lineKey(newest) }, ...others].slice(0, LINES_KEPT))
  }
  // Kept over a reload, or all that was read would call again. What came while the phone lay in a
  // pocket counts once its owner is back: else a page that is dropped there takes the call along.
  const kept = useRef(seen)
  useEffect(() => {
    const keep = () => {
      // Written again as it was, it would undo what another tab has shown since.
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
 * The talks of the user's rides, followed for as long as each lasts: nobody would else know that the
 * other has written. `open`: the one whose chat is open; in sight, nothing in it is news.
 */
export function useRideChats(
  listed: TransportRequest[],
  open?: { rideId: string | undefined; isInSight: boolean },
) {
  // As in `UnifiedChat`: memoised, it weighs more on every first visit.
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
  /** Of a line that doesn't name it, the other person tells; of an own one, where they wrote last. */
  const rideOf = (line: ChatMessageRecord) => {
    if (line.requestId) return rides.find(({ id }) => sameId(id, line.requestId))
    const isTalk = isOwn(line)
      ? ({ id }: TransportRequest) => id === writtenIn
      : ({ requester_user_id, driver_user_id }: TransportRequest) =>
          [requester_user_id, driver_user_id].some((id) => sameId(id, authorOf(line)))
    return rides.find(isTalk) ?? rides[0]
  }

  // An empty history doesn't say whose it is: one chat is joined after the other.
  const isRead = ({ id }: TransportRequest) => chatOf(id).readOn !== undefined
  // One that ended while the line was dead may have a last line, and holds up no other.
  const unread = (ongoing.every(isRead) ? ended : ongoing).filter((ride) => !isRead(ride))
  const [askedId, setAskedId] = useState<string>()
  // Its history is on the way, also when another ride has come to the front meanwhile.
  const asked = unread.find(({ id }) => id === askedId) ?? unread[0]
  if (asked && asked.id !== askedId) setAskedId(asked.id)
  useSocketEvent('transport:history', (payload) => {
    const read = { lines: historyLines(payload), readOn: socket?.id }
    // Written while the line was dead, or before the ride was known here.
    const missed = read.lines.at(-1)
    // One that ended on the way would leave its door to the next passenger.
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

  /** What the other person has written since the user looked, answered, or arrived with them. */
  const newsIn = ({ id }: TransportRequest) => {
    const { lines } = chatOf(id)
    const now = listed.find((one) => one.id === id)
    // What was written here may have crossed with theirs, above all on a lost line: it answers what was seen.
    const isAnswer = (line: ChatMessageRecord) => isOwn(line) && id !== writtenIn
    const isOver = (line: ChatMessageRecord) => isAnswer(line) || isSeen(line) || isPast(line, now)
    return lines.slice(lines.findLastIndex(isOver) + 1).filter((line) => !isOwn(line))
  }
  const hasNews = (ride: TransportRequest) => newsIn(ride).length > 0

  // One that has ended stays until its last lines are read: they tell of a bag in the car, or why nobody
  // comes. And until its reader goes: whoever is typing would go on in the chat of the next ride.
  const isNeeded = (ride: TransportRequest) =>
    ride.id === open?.rideId || !isRead(ride) || hasNews(ride)
  const stillFollowed = [...ongoing, ...ended.filter(isNeeded)]
  if (idsOf(stillFollowed) !== idsOf(followed)) follow(stillFollowed)

  return {
    ongoing,
    /** Also those that have ended, for as long as their chat is needed. */
    rides,
    shownId,
    chatOf,
    newsIn,
    /** The rides whose chat the user has to be in. */
    joined: rides.filter((ride) => ride === asked || isRead(ride)),
    hasNews,
    noteWriting,
  }
}

export type RideChats = ReturnType<typeof useRideChats>
