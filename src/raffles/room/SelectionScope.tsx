import { createContext, type ReactNode, use } from 'react'
import type { Room } from './useRaffleRoom'
import { type Selection, useSelection } from './useSelection'

const SelectionContext = createContext<Selection | null>(null)

/** Keeps the picked numbers out of the page's state: a tap redraws only what shows them. */
export function SelectionScope({
  room,
  children,
  ...steps
}: Parameters<typeof useSelection>[1] & { room: Room; children: ReactNode }) {
  return <SelectionContext value={useSelection(room, steps)}>{children}</SelectionContext>
}

export const useRoomSelection = () => use(SelectionContext)!
