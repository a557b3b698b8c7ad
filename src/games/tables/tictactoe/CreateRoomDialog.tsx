/*
 * Collects the settings of a new tic-tac-toe room: stake, visibility, opponent and, against the
 * AI, its difficulty. The whole request is one object, which the shared stake dialog and the
 * choices here both replace through the same setter. The running creation comes from the caller
 * and goes to the stake dialog untouched.
 */
import { useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { StakeDialog } from '@/games/rooms/StakeDialog'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import type { useCreateRoom } from './entrances'
import type { TicTacToeCreateRequest } from './records'

const OPPONENTS = [
  { value: 'player', label: 'Vs Jugador' },
  { value: 'jov_ai', label: '🤖 Vs Bexo IA' },
] as const
const DIFFICULTIES = [
  { value: 'easy', label: 'Fácil' },
  { value: 'medium', label: 'Medio' },
  { value: 'hard', label: 'Difícil' },
] as const

export function CreateRoomDialog(
  props: DialogControl & { creation: ReturnType<typeof useCreateRoom> },
) {
  // Each change replaces the whole object, so a handler has to spread the current request or the
  // other settings are lost.
  const [request, setRequest] = useState<TicTacToeCreateRequest>({
    mode: 'coins',
    bet_amount: 10,
    visibility: 'public',
    opponent_type: 'player',
    ai_difficulty: 'easy',
  })
  // Decides both whether the stake dialog treats the game as free and whether the difficulty is
  // asked. Choosing the AI resets the difficulty: after 'hard', a switch to a player and back
  // shows 'easy'. Against a player the value stays in the request, though its choice is hidden.
  const isAgainstBexo = request.opponent_type === 'jov_ai'
  return (
    <StakeDialog
      {...props}
      title="Crear Sala - La Vieja"
      modeLabel="Modo de Juego"
      maxCoins={1000}
      request={request}
      onChange={setRequest}
      isFree={isAgainstBexo}
      footnote={
        <ul className="text-note text-soft">
          <li>• Sin comisión - 100% al ganador</li>
          <li>• 15 segundos por turno</li>
          <li>• Revanchas ilimitadas disponibles</li>
        </ul>
      }
    >
      <SegmentedChoice
        label="Tipo de Partida"
        options={OPPONENTS}
        value={request.opponent_type}
        onChange={(opponent_type) =>
          setRequest({
            ...request,
            opponent_type,
            ...(opponent_type === 'jov_ai' && { ai_difficulty: 'easy' }),
          })
        }
      />
      {isAgainstBexo && (
        <SegmentedChoice
          label="Dificultad Bexo IA"
          options={DIFFICULTIES}
          value={request.ai_difficulty}
          onChange={(ai_difficulty) => setRequest({ ...request, ai_difficulty })}
        />
      )}
    </StakeDialog>
  )
}
