import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
} from 'react'
import type { Socket } from 'socket.io-client'
import {
  baseOrigin,
  isNativeShell,
  isPrivateNetworkHost,
  isProductionHost,
} from '@/core/environment'
import { useAuth } from '@/core/session/session'
import { ownToken } from '@/core/session/storedSession'
import { API_BASE_URL, LOCAL_BACKEND_ORIGIN, PUBLIC_WEB_ORIGIN } from '@/core/settings'
import { type ReadKey, readAgain, readWhenShown } from './queryClient'
import { keepConnected } from './socket/keepConnected'

interface PresenceStats {
  onlineNow?: number
}

interface SocketValue {
  /** Exists as soon as a user is signed in, even before it has connected. */
  socket: Socket | null
  connected: boolean
  /** The connection broke, or couldn't be made: events are being missed. */
  isLost: boolean
}

const NO_SOCKET: SocketValue = { socket: null, connected: false, isLost: false }
const PING_MS = 30_000
const CODE_AGAIN_MS = 5000
const SocketContext = createContext<SocketValue | null>(null)
/** A context of its own, so that a new count doesn't redraw all that listens to live events. */
const PresenceContext = createContext<PresenceStats | null>(null)

export function useSocket(): SocketValue {
  const value = useContext(SocketContext)
  if (!value) throw new Error('useSocket must be used within a SocketProvider')
  return value
}

/** How many people are online; null until the back end has told. */
export const usePresenceStats = (): PresenceStats | null => useContext(PresenceContext)

const isProductionSocket = isProductionHost && !isPrivateNetworkHost

export function resolveSocketUrl(
  hostname: string,
  { isProduction = isProductionSocket, isPrivateNetwork = isPrivateNetworkHost } = {},
): string {
  if (isProduction) return (baseOrigin || API_BASE_URL || PUBLIC_WEB_ORIGIN).replace(/\/$/, '')
  return isPrivateNetwork ? `http://${hostname}:3000` : LOCAL_BACKEND_ORIGIN
}

const socketOptions = {
  transports: isNativeShell ? ['websocket'] : ['websocket', 'polling'],
  rememberUpgrade: true,
  timeout: 20_000,
  reconnectionDelay: isProductionSocket ? 3000 : 1000,
  reconnectionDelayMax: isProductionSocket ? 10_000 : 3000,
  reconnectionAttempts: isProductionSocket ? 10 : 5,
}

/** Holds the one socket of the signed-in user. Its code loads after the sign-in. */
export function SocketProvider({ children }: { children: ReactNode }) {
  const { user } = useAuth()
  const userId = user?.id
  const username = user?.username
  const [value, setValue] = useState(NO_SOCKET)
  const [presenceStats, setPresenceStats] = useState<PresenceStats | null>(null)
  const { socket, connected } = value

  useEffect(() => {
    if (!userId) return
    let current: Socket | undefined
    const ending = new AbortController()
    const open = async () => {
      const { io } = await import('socket.io-client')
      if (ending.signal.aborted) return
      const url = resolveSocketUrl(window.location.hostname)
      console.info('Socket:', url, window.location.hostname, isProductionSocket)
      const opened = io(url, {
        ...socketOptions,
        forceNew: false,
        // Called at each attempt: a session that was renewed meanwhile has another token.
        auth: (give) => give({ token: ownToken() ?? '', userId, username }),
      })
      current = opened
      opened.on('connect', () => {
        setValue((held) => ({ ...held, connected: true, isLost: false }))
        opened.emit('presence:ping', { userId })
      })
      const onLoss = () =>
        setValue((held) => (held.isLost ? held : { ...held, connected: false, isLost: true }))
      opened.on('disconnect', onLoss)
      opened.on('presence:stats', setPresenceStats)
      opened.on('connect_error', (error) => {
        console.info('Socket sin conexión:', error.message)
        onLoss()
      })
      keepConnected(opened, ending.signal)
      setValue({ ...NO_SOCKET, socket: opened })
    }
    const openSoon = () => {
      open().catch((error: unknown) => {
        console.info('Socket:', String(error))
        // The socket's code didn't load. Without another try, a driver or a till would miss all
        // news.
        if (!ending.signal.aborted) setTimeout(openSoon, CODE_AGAIN_MS)
      })
    }
    openSoon()
    return () => {
      ending.abort()
      current?.disconnect()
      setValue(NO_SOCKET)
      setPresenceStats(null)
    }
  }, [userId, username])

  useEffect(() => {
    if (!socket || !connected || !userId) return
    const timer = setInterval(() => socket.emit('presence:ping', { userId }), PING_MS)
    return () => clearInterval(timer)
  }, [socket, connected, userId])

  return (
    <SocketContext value={value}>
      <PresenceContext value={presenceStats}>{children}</PresenceContext>
    </SocketContext>
  )
}

/** Calls `handler` whenever a lost connection is back: events were missed meanwhile. */
export function useReconnection(handler: () => void): void {
  const { socket, isLost } = useSocket()
  const handle = useEffectEvent(handler)
  useEffect(() => {
    if (!socket || !isLost) return
    const listener = () => handle()
    socket.on('connect', listener)
    return () => void socket.off('connect', listener)
  }, [socket, isLost])
}

/**
 * Calls `handler` for each event of that name while the screen is open. `refreshes` are the reads
 * that these events keep current: they are read again with each connection and when the screen
 * opens, because events may have been missed before.
 */
export function useSocketEvent<Payload>(
  name: string,
  handler: (payload: Payload) => void,
  refreshes: ReadKey[] = [],
): void {
  const { socket } = useSocket()
  const handle = useEffectEvent(handler)
  useEffect(() => {
    if (!socket) return
    const listener = (payload: Payload) => handle(payload)
    socket.on(name, listener)
    return () => void socket.off(name, listener)
  }, [socket, name])
  const catchUp = useEffectEvent(() => readAgain(refreshes))
  useEffect(() => {
    const listener = () => catchUp()
    socket?.on('connect', listener)
    return () => void socket?.off('connect', listener)
  }, [socket])
  const leave = useEffectEvent(() => readWhenShown(refreshes))
  useEffect(() => () => leave(), [])
}

/** An event with its payload: ["store:join_staff_room", { storeId }] */
export type Emission = [event: string, payload: unknown]

/**
 * How a room catches up on missed events: by reading these again, by a function of its own, or not
 * at all, because the back end answers each join with the whole state.
 */
type CatchUp = [ReadKey, ...ReadKey[]] | (() => void) | 'answered-on-join'

/** How many screens are in each room. They share one socket, and the back end knows only that. */
const occupants = new Map<string, number>()
function countOccupants(room: string, change: 1 | -1): number {
  const count = (occupants.get(room) ?? 0) + change
  if (count > 0) occupants.set(room, count)
  else occupants.delete(room)
  return count
}

/**
 * Stays in a room while the screen is open. Each connection joins it again, and catches up on what
 * was missed. The last screen to close leaves the room. `join` is null for "in no room".
 */
export function useSocketRoom(
  join: Emission | null,
  leave: Emission | null,
  catchUp: CatchUp,
): void {
  const { socket } = useSocket()
  const joining = JSON.stringify(join)
  const leaving = JSON.stringify(leave)
  const onJoined = useEffectEvent(() => {
    if (typeof catchUp === 'function') catchUp()
    else if (catchUp !== 'answered-on-join') readAgain(catchUp)
  })
  useEffect(() => {
    const entrance = JSON.parse(joining) as Emission | null
    const exit = JSON.parse(leaving) as Emission | null
    if (!socket || !entrance) return
    const enter = () => {
      socket.emit(...entrance)
      onJoined()
    }
    countOccupants(joining, 1)
    if (socket.connected) enter()
    socket.on('connect', enter)
    return () => {
      socket.off('connect', enter)
      const isLast = countOccupants(joining, -1) === 0
      if (isLast && exit && socket.connected) socket.emit(...exit)
    }
  }, [socket, joining, leaving])
}
