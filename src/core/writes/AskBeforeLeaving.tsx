import { useEffect } from 'react'
import { guardThePage } from './guardThePage'

/** While it is there, leaving the screen asks this first, as a `Form` with unsent changes does. */
export function AskBeforeLeaving({ question }: { question?: string }) {
  useEffect(guardThePage, [])
  return <span hidden data-unsaved data-question={question} />
}
