import { useEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { callFromHidden } from '@/core/device/callFromHidden'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { useReconnection, useSocket, useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import type { ArenaMatchResult, ArenaSnapshot } from '../matchRecords'
import { figuresOf, type HudFigures } from './hudFigures'
import { type Outcome, outcomeOf } from './outcome'
import { useArenaRoom } from './useArenaRoom'

const SILENCE_MS = 1500

/** A match, from the back end's events. Its thirty snapshots a second aren't rendered by React. */
export function useBattle(code: string) {
  const userId = useAuth().user?.id
  const navigate = useNavigate()
  const { socket } = useSocket()
  const snapshot = useRef<ArenaSnapshot | null>(null)
  const shown = useRef('')
  const [figures, setFigures] = useState<HudFigures | null>(null)
  const [outcome, setOutcome] = useState<Outcome | null>(null)
  const [wantsRematch, setWantsRematch] = useState(false)
  useArenaRoom(code)

  // The socket needs ten seconds to notice a lost connection, so missing snapshots tell of it.
  const heardAt = useRef(0)
  const [isSilent, setIsSilent] = useState(false)
  const isRunning = figures !== null && outcome === null
  useEffect(() => {
    if (!isRunning) return
    const look = () => setIsSilent(performance.now() - heardAt.current > SILENCE_MS)
    const timer = setInterval(look, 250)
    return () => {
      clearInterval(timer)
      setIsSilent(false)
    }
  }, [isRunning])

  useSocketEvent('moba:game-state', (state: ArenaSnapshot) => {
    snapshot.current = state
    heardAt.current = performance.now()
    if (!state.startedAt) return
    const next = figuresOf(state, userId)
    const text = JSON.stringify(next)
    if (text === shown.current) return
    shown.current = text
    setFigures(next)
  })
  useSocketEvent('moba:match-end', (result: ArenaMatchResult) => {
    setOutcome(outcomeOf(result, snapshot.current?.players, userId))
    void moneyMoved()
  })
  useSocketEvent('moba:rematch-started', () => {
    // Also after a failed start, whose stakes are paid back.
    void moneyMoved()
    const path = paths.arenaRoom(code)
    // Calls players who have put the phone away after the result: they must get ready again.
    callFromHidden(userId, `Te esperan en la sala ${code} de Dizurede Zezad`, path)
    void navigate(path, { replace: true })
  })
  useSocketEvent('moba:rematch-failed', (payload?: { reason?: string }) => {
    setWantsRematch(false)
    window.alert(payload?.reason || 'No se pudo iniciar la revancha')
  })
  useReconnection(() => setWantsRematch(false))

  const askForRematch = () => {
    if (!socket?.connected) return
    setWantsRematch(true)
    socket.emit('moba:request-rematch', { roomCode: code })
  }
  return { userId, snapshot, figures, outcome, isSilent, wantsRematch, askForRematch }
}
