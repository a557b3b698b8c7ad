import { type QueryKey, useQueryClient } from '@tanstack/react-query'
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
} from 'react'
import type { Socket } from 'socket.io-client'
import { isNativeShell, isPrivateNetworkHost, isProductionHost } from './environment'
import { baseOrigin } from './http'
import { useAuth } from './session'
import { API_BASE_URL, LOCAL_BACKEND_ORIGIN, PUBLIC_WEB_ORIGIN } from './settings'
import { readStored } from './storage'

export interface PresenceStats {
  onlineNow?: number
}

interface SocketValue {
  /** There as soon as somebody is signed in, even before it has connected. */
  socket: Socket | null
  connected: boolean
  presenceStats: PresenceStats | null
}

const NO_SOCKET: SocketValue = { socket: null, connected: false, presenceStats: null }
const PING_MS = 30_000
const SocketContext = createContext<SocketValue | null>(null)

export function useSocket(): SocketValue {
  const value = useContext(SocketContext)
  if (!value) throw new Error('useSocket must be used within a SocketProvider')
  return value
}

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

/** Holds the one socket of the signed-in user; its code loads after the sign-in. */
export function SocketProvider({ children }: { children: ReactNode }) {
  const { user } = useAuth()
  const userId = user?.id
  const username = user?.username
  const [value, setValue] = useState(NO_SOCKET)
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
        auth: { token: readStored('token') ?? '', userId, username },
      })
      current = opened
      opened.on('connect', () => {
        setValue((held) => ({ ...held, connected: true }))
        opened.emit('presence:ping', { userId })
      })
      opened.on('disconnect', () => setValue((held) => ({ ...held, connected: false })))
      opened.on('presence:stats', (presenceStats: PresenceStats) =>
        setValue((held) => ({ ...held, presenceStats })),
      )
      opened.on('connect_error', (error) => console.info('Socket sin conexión:', error.message))
      // After its last attempt the socket rests for good; the network's return wakes it.
      window.addEventListener('online', () => opened.connect(), { signal: ending.signal })
      setValue({ ...NO_SOCKET, socket: opened })
    }
    // Without the socket's code the application still works, only less lively.
    open().catch((error: unknown) => console.info('Socket:', String(error)))
    return () => {
      ending.abort()
      current?.disconnect()
      setValue(NO_SOCKET)
    }
  }, [userId, username])

  useEffect(() => {
    if (!socket || !connected || !userId) return
    const timer = setInterval(() => socket.emit('presence:ping', { userId }), PING_MS)
    return () => clearInterval(timer)
  }, [socket, connected, userId])

  return <SocketContext value={value}>{children}</SocketContext>
}

/** Calls `handler` for each event of that name while the screen is open. */
export function useSocketEvent<Payload>(name: string, handler: (payload: Payload) => void): void {
  const { socket } = useSocket()
  const handle = useEffectEvent(handler)
  useEffect(() => {
    if (!socket) return
    const listener = (payload: Payload) => handle(payload)
    socket.on(name, listener)
    return () => void socket.off(name, listener)
  }, [socket, name])
}

/** An event with what it carries: ["store:join_staff_room", { storeId }] */
export type Emission = [event: string, payload: unknown]

/**
 * Stays in a room while the screen is open: joins at once and again on every connection,
 * when it also refreshes what may have been missed. `join` null means "in no room".
 */
export function useSocketRoom(
  join: Emission | null,
  leave: Emission | null,
  refreshes: QueryKey[] = [],
): void {
  const { socket } = useSocket()
  const queryClient = useQueryClient()
  const joining = JSON.stringify(join)
  const leaving = JSON.stringify(leave)
  const catchUp = useEffectEvent(() => {
    for (const queryKey of refreshes) void queryClient.invalidateQueries({ queryKey })
  })
  useEffect(() => {
    const entrance = JSON.parse(joining) as Emission | null
    const exit = JSON.parse(leaving) as Emission | null
    if (!socket || !entrance) return
    const onConnect = () => {
      socket.emit(...entrance)
      catchUp()
    }
    if (socket.connected) socket.emit(...entrance)
    socket.on('connect', onConnect)
    return () => {
      socket.off('connect', onConnect)
      if (exit && socket.connected) socket.emit(...exit)
    }
  }, [socket, joining, leaving])
}
