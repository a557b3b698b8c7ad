import type { ReactNode } from 'react'
import { GameRoom } from '@/games/rooms/GameRoom'
import './bingo.css'

/** The room of a bingo game: violet light below a string of bulbs. */
export const Hall = ({ className, children }: { className: string; children: ReactNode }) => (
  <GameRoom light="#3b2068" className={className}>
    <div className="bingo-garland -mx-4 -mt-2 -mb-4 h-8" />
    {children}
  </GameRoom>
)
