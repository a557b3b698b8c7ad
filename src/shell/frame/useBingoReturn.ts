import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { backendNow } from '@/core/dates/backendClock'
import { paths } from '@/core/links/paths'
import { readAhead } from '@/core/net/readAhead'
import { bingoGraceQuery, frameQueries } from '../queries'
import type { ActiveRoom } from '../records'

/** A bingo room that the user has left and can still return to. */
export interface LeftRoom {
  code: string
  path: string
  /** By this device's clock, in ms. */
  endsAt: number
}

const isBingoRoom = (pathname: string) => /^\/bingo\/v2\/(room|play)\//.test(pathname)

async function readLeft({ code, status }: ActiveRoom): Promise<LeftRoom | null> {
  const grace = code ? await readAhead(bingoGraceQuery(code)) : null
  if (!code || !grace?.active || !grace.expiresAt) return null
  // Exact to the second, because a running game waits for only a minute.
  const now = grace.serverNow ? Date.parse(grace.serverNow) : backendNow()
  const isWaiting = (grace.status || status) === 'waiting'
  return {
    code,
    path: isWaiting ? paths.bingoRoom(code) : paths.bingoPlay(code),
    endsAt: Date.now() + Date.parse(grace.expiresAt) - now,
  }
}

/** The room to return to, until its time is over; null while a bingo room is open. */
export function useBingoReturn(userId: string | undefined): LeftRoom | null {
  const { pathname } = useLocation()
  const isInRoom = isBingoRoom(pathname)
  const { data: rooms } = useQuery(frameQueries.bingoRooms(userId))
  const [waiting, setWaiting] = useState<LeftRoom[]>([])
  const found = waiting[0] ?? null

  useEffect(() => {
    if (!rooms || isInRoom) return
    let isOver = false
    void Promise.all(rooms.map(readLeft)).then((left) => {
      // The one that ends first comes first: a running game waits for a minute, a room for ten.
      const bySoonest = left.filter((room) => room !== null).toSorted((a, b) => a.endsAt - b.endsAt)
      if (!isOver) setWaiting(bySoonest)
    })
    return () => {
      isOver = true
      setWaiting([])
    }
  }, [rooms, isInRoom])

  useEffect(() => {
    if (!found) return
    // After one has ended, the next may still wait for minutes.
    const next = () => setWaiting((all) => all.filter((room) => room !== found))
    const timer = setTimeout(next, Math.max(0, found.endsAt - Date.now()))
    return () => clearTimeout(timer)
  }, [found])

  return found
}
