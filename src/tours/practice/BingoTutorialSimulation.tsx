import { BingoPlayPractice } from './BingoPlayPractice'
import { BingoRoomPractice } from './BingoRoomPractice'

/** The two halves of the bingo practice: hosting a room, and playing a card. */
export function BingoTutorialSimulation({
  phase,
  onRoomCreated,
  onBingoWon,
}: {
  phase: 'create-room' | 'play'
  onRoomCreated?: () => void
  onBingoWon?: () => void
}) {
  return phase === 'play' ? (
    <BingoPlayPractice onBingoWon={() => onBingoWon?.()} />
  ) : (
    <BingoRoomPractice onRoomCreated={() => onRoomCreated?.()} />
  )
}
