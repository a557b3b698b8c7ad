import { useState } from 'react'

/** One opening of a dialog. What is read for it doesn't count for the next one. */
export interface Opening {
  isOpen: boolean
  number: number
}

export function useOpening(isOpen: boolean): Opening {
  const [opening, setOpening] = useState({ isOpen, number: 0 })
  if (opening.isOpen === isOpen) return opening
  const next = { isOpen, number: opening.number + Number(isOpen) }
  setOpening(next)
  return next
}
