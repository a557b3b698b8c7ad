/*
 * Leads two players from an open seat to the first move. The room's status and the viewer's seat
 * choose the panel: a free seat while the room waits, then the guest's ready mark, then the host's
 * start. Both steps run through the same component, which takes its words, its address and its
 * test for success from one table. The panel moves on when the room's record changes, so each step
 * refreshes that query.
 */
import type { ReactNode } from 'react'
import { apiPath, http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { TakeSeat } from '@/games/rooms/TakeSeat'
import { useLineSignal } from '@/games/rooms/useLineSignal'
import { useTurnCall } from '@/games/rooms/useTurnCall'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { useJoinRoom } from './entrances'
import { ticTacToeQueries } from './queries'
import type { Mark, TicTacToeRoom } from './records'

/**
 * The keys are also the last part of the address that a step posts to, so renaming one changes the
 * request.
 */
const STEPS = {
  ready: {
    label: '¡Estoy Listo!',
    busyLabel: 'Marcando...',
    hint: 'Marca listo cuando estés preparado para jugar',
    success: '¡Estás listo!',
    failure: 'Error al marcar listo',
    // Judges by the room, not by the answer to the request, so a step whose answer was lost can
    // still be recognised as done.
    isDone: (room: TicTacToeRoom) => room.player_o_ready,
  },
  start: {
    label: '🎮 Iniciar Partida',
    busyLabel: 'Iniciando...',
    hint: 'Comienza el juego cuando estés listo',
    success: '¡El juego ha comenzado!',
    failure: 'Error al iniciar juego',
    isDone: (room: TicTacToeRoom) => room.status === 'playing',
  },
}

/** What the viewer can do, or waits for, before the game begins. */
export function BeforeTheGame({ room, seat }: { room: TicTacToeRoom; seat: Mark | null }) {
  const { code, status, player_o_ready: isGuestReady } = room
  // Held here, as its button disappears as soon as the room names the new player.
  const join = useJoinRoom()
  // Calls whoever has to act next: O until the guest is ready, X from then on. A spectator's seat
  // is null and matches neither.
  useTurnCall(
    status === 'ready' && seat === (isGuestReady ? 'X' : 'O'),
    isGuestReady ? 'Tu rival está listo: inicia la partida' : 'Marca que estás listo para empezar',
  )
  // Comes before the test for a seat, as a viewer without one may still take the free place.
  if (status === 'waiting') {
    return (
      <Panel>
        <p className="font-semibold">Esperando a que se una otro jugador...</p>
        {!seat && <TakeSeat {...{ room, join }} />}
      </Panel>
    )
  }
  // Once the game runs there is nothing left to prepare, and a spectator has no step to take.
  if (status !== 'ready' || !seat) return null
  // O is the guest, who marks ready. Past this block the seat can only be X, the host, whose start
  // button appears once the guest is ready.
  if (seat === 'O') {
    return (
      <Panel>
        {isGuestReady ? (
          <Note isGood title="✓ Estás listo" text="Esperando que el host inicie la partida..." />
        ) : (
          <Step name="ready" code={code} />
        )}
      </Panel>
    )
  }
  return (
    <Panel>
      {isGuestReady ? (
        <>
          <Note
            isGood
            title="✓ Invitado está listo"
            text="Puedes iniciar la partida cuando quieras"
          />
          <Step name="start" code={code} />
        </>
      ) : (
        <Note title="Esperando invitado..." text="El invitado debe marcar listo primero" />
      )}
    </Panel>
  )
}

/**
 * The live region has screen readers announce a change of panel text, such as the rival becoming
 * ready, without moving the focus.
 */
const Panel = ({ children }: { children: ReactNode }) => (
  <div
    aria-live="polite"
    className="grid gap-2 rounded-card border border-white/15 bg-white/5 p-3 text-center"
  >
    {children}
  </div>
)

const Note = ({ title, text, isGood }: { title: string; text: string; isGood?: boolean }) => (
  <div>
    <p className={cx('font-semibold', isGood && 'text-good')}>{title}</p>
    <p className="text-note text-soft">{text}</p>
  </div>
)

function Step({ name, code }: { name: keyof typeof STEPS; code: string }) {
  const { label, busyLabel, hint, success, failure, isDone } = STEPS[name]
  const query = ticTacToeQueries.room(code)
  const lineSignal = useLineSignal()
  // The room is read and put to `isDone` to find out whether the step took effect. The refresh
  // then brings the new state to the panel, which swaps this button for the next note.
  const step = useWrite({
    send: () =>
      orFoundInPlace(
        http.post(apiPath`/api/tictactoe/room/${code}/${name}`, undefined, {
          signal: lineSignal(),
        }),
        async () => isDone(await readNow(query)),
      ),
    refreshes: [query.queryKey],
    success,
    failure,
  })
  return (
    <>
      <Button isBusy={step.isRunning} onClick={() => void step.run()}>
        {step.isRunning ? busyLabel : label}
      </Button>
      <p className="text-note text-soft">{hint}</p>
    </>
  )
}
