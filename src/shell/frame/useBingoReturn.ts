import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { paths } from '@/core/links/paths'
import { frameQueries, readBingoGrace } from '../queries'

/** A bingo room that the user left and may still return to. */
export interface LeftRoom {
  code: string
  path: string
  /** On this device's clock, in ms. */
  endsAt: number
}

const isBingoRoom = (pathname: string) => /^\/bingo\/v2\/(room|play)\//.test(pathname)

/** The room to return to, until its time runs out; none while a bingo room is open. */
export function useBingoReturn(userId: string | undefined): LeftRoom | null {
  const { pathname } = useLocation()
  const isInRoom = isBingoRoom(pathname)
  const { data: rooms } = useQuery(frameQueries.bingoRooms(userId))
  const [found, setFound] = useState<LeftRoom | null>(null)
  const room = rooms?.[0]
  const code = isInRoom ? undefined : room?.code
  const roomStatus = room?.status

  useEffect(() => {
    if (!userId || !code) return
    let isOver = false
    const ask = async () => {
      const grace = await readBingoGrace(code).catch(() => null)
      if (isOver) return
      if (!grace?.active || !grace.expiresAt) return setFound(null)
      // The back end's clock decides; this device's may be off.
      const offset = grace.serverNow ? Date.parse(grace.serverNow) - Date.now() : 0
      const isWaiting = (grace.status || roomStatus) === 'waiting'
      setFound({
        code,
        path: isWaiting ? paths.bingoRoom(code) : paths.bingoPlay(code),
        endsAt: Date.parse(grace.expiresAt) - offset,
      })
    }
    void ask()
    return () => {
      isOver = true
      setFound(null)
    }
  }, [userId, code, roomStatus, rooms])

  useEffect(() => {
    if (!found) return
    const timer = setTimeout(() => setFound(null), Math.max(0, found.endsAt - Date.now()))
    return () => clearTimeout(timer)
  }, [found])

  return found
}
