/*
 * Shows the end of a game in a dialog, with the winner, the user's own share and a countdown.
 * There are three ways out: to the lobby, into another round, or unasked when the time is up. Each
 * first sets `isLeaving`, which stops the countdown and disables both buttons, so that one way out
 * isn't followed by another. They differ in what happens to the seat: the lobby button gives it
 * up, another round keeps it, and the countdown reads the room before it decides.
 */
import { Clock } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import { formatAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions, DialogPoint } from '@/ui/overlays/Dialog'
import { ProgressBar } from '@/ui/ProgressBar'
import type { BingoGameOver, BingoRoom } from '../bingoRecords'
import { cardsHeld, readRoom } from './queries'
import { bingoSign } from './texts'
import { useExit, useIntents } from './useBingoRoom'

const SECONDS = 30

function Outcome({ winner, prizes, room }: BingoGameOver & { room: BingoRoom }) {
  const userId = useAuth().user?.id
  // The two roles are independent: a host who also plays can win, and then both are true.
  const [isWinner, isHost] = [sameId(winner?.userId, userId), sameId(room.host_id, userId)]
  // Adds up the roles the user holds, with 0 for one not held. With a `winnerPrize` of 80 and a
  // `hostPrize` of 10, a winning host sees 90, another winner 80, and a host who lost 10.
  const prize =
    toNumber(isWinner ? prizes?.winnerPrize : 0) + toNumber(isHost ? prizes?.hostPrize : 0)
  // The last case also catches a user with neither role, but the text below uses `role` only for a
  // winner or a host.
  const role = isWinner && isHost ? '(ganador + host)' : isWinner ? 'como ganador' : 'como host'
  return (
    <section className="grid gap-1 rounded-card bg-raised p-4">
      <h3 className="text-section">{isWinner || isHost ? 'Tu premio' : 'Juego finalizado'}</h3>
      {isWinner || isHost ? (
        <p>
          Has recibido{' '}
          <b className="text-title text-coin">
            {formatAmount(prize)} {bingoSign(room)}
          </b>{' '}
          {room.currency_type} {role}.
        </p>
      ) : (
        <p className="text-soft">
          Esta vez el premio fue para <b className="text-ink">{winner?.username}</b>. Tu
          participación suma experiencia para las próximas rondas 💪
        </p>
      )}
    </section>
  )
}

/** Who won, and what the user got. After half a minute it leads to the lobby. */
export function Result({ result, room }: { result: BingoGameOver; room: BingoRoom }) {
  const { code } = room
  const userId = useAuth().user?.id
  const navigate = useNavigate()
  const send = useIntents(code)
  const exit = useExit(code)
  const [seconds, setSeconds] = useState(SECONDS)
  const [isLeaving, setIsLeaving] = useState(false)
  const toLobby = () => {
    setIsLeaving(true)
    exit()
  }
  // Doesn't call `exit`, as that would give up the seat the player needs for the next round. With
  // `replace`, the back button doesn't return to this result.
  const playAgain = () => {
    setIsLeaving(true)
    send('request_new_round')
    void navigate(paths.bingoRoom(code), { replace: true })
  }

  // The way out when nobody has pressed a button. `isLeaving` is set before the read, so no
  // further tick starts a second departure while the answer is awaited.
  const leaveUnasked = async () => {
    setIsLeaving(true)
    const now = await readRoom(code).catch(() => null)
    // Leaving gives the player's cards back. By now these may be cards for the next round, bought
    // on another device; without an answer, this is assumed.
    const mayHoldCards = !now || (now.status === 'waiting' && cardsHeld(now, userId) > 0)
    // Plain navigation sends no `leave_room`, so the seat and its cards stay for now. `exit` sends
    // it.
    if (mayHoldCards) void navigate(paths.bingo)
    else exit()
  }

  // As an effect event it sees the `seconds` of the latest render. A plain closure in the interval
  // would keep the first value and count from 30 to 29 for ever.
  const tick = useEffectEvent(() => {
    setSeconds(seconds - 1)
    // The tick that finds 1 sets 0 and leaves in the same call, so the player has 30 ticks in all.
    if (seconds <= 1) void leaveUnasked()
  })
  // When `isLeaving` turns true, the cleanup clears the timer and this run starts no other, so the
  // number shown stands still.
  useEffect(() => {
    if (isLeaving) return
    const timer = setInterval(() => tick(), 1000)
    return () => clearInterval(timer)
  }, [isLeaving])

  // Stands below the hooks, which must run in every render. Without a winner nothing is drawn, but
  // the countdown still runs and leads away.
  const { winner } = result
  if (!winner) return null
  return (
    <Dialog
      isOpen
      title={<span className="block text-center text-figure text-coin">🎉 ¡BINGO!</span>}
    >
      <div className="grid gap-4 text-center">
        <DialogPoint className="grid gap-4">
          <div>
            <p className="text-section">Ganador: {winner.username}</p>
            <p className="text-soft">Patrón completado: {winner.pattern}</p>
          </div>
          <Outcome {...result} room={room} />
        </DialogPoint>
        <div>
          <p className="flex items-center justify-center gap-2 text-note text-soft">
            <Clock className="size-4" />
            {seconds > 0 ? `Redirigiendo al lobby en ${seconds}s` : 'Redirigiendo...'}
          </p>
          <ProgressBar label="Tiempo restante" percent={(100 * seconds) / SECONDS} />
        </div>
      </div>
      <DialogActions>
        <Button look="quiet" disabled={isLeaving} onClick={toLobby}>
          Volver al Lobby
        </Button>
        <Button disabled={isLeaving} onClick={playAgain}>
          Otra Ronda
        </Button>
      </DialogActions>
    </Dialog>
  )
}
