/*
 * Polls the user's active rooms, reminds of them with a toast, and lets a page ask whether a room
 * is among them and enter it.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { toast } from '@/ui/overlays/toast'
import { bingoQueries } from './queries'

/**
 * The fixed `id` makes a new reminder replace the old one, and lets the cleanup dismiss it.
 */
const REMINDER = { id: 'own-bingo-rooms', icon: '🎮', duration: 8000 }

/** The rooms in which the user plays. After each change a toast offers the way back. */
export function useOwnRooms() {
  const navigate = useNavigate()
  const { data: rooms } = useQuery(bingoQueries.active(useAuth().user?.id))
  const find = (code: string) => rooms?.find((room) => room.code === code)
  // A room that isn't in the list counts as running, so its code leads to the game page.
  const enter = (code: string) =>
    void navigate(find(code)?.status === 'waiting' ? paths.bingoRoom(code) : paths.bingoPlay(code))

  const onReminder = useEffectEvent(enter)
  // React Query keeps the same `rooms` object when a poll brings equal data, so the toast returns
  // only after a real change.
  useEffect(() => {
    if (!rooms?.[0]) return
    const { code } = rooms[0]
    if (rooms.length === 1) {
      const action = { label: `Volver a Sala #${code}`, onClick: () => onReminder(code) }
      toast(`🎰 Tienes una sala activa: #${code}`, { ...REMINDER, action })
    } else {
      const where = 'Busca las salas resaltadas en 🟣 morado abajo'
      toast(`🎰 Tienes ${rooms.length} salas activas. ${where}`, REMINDER)
    }
    return () => toast.dismiss(REMINDER.id)
  }, [rooms])

  return { has: (code: string) => find(code) !== undefined, enter }
}
