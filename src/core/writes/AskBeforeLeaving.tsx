import { useEffect } from 'react'
import { guardThePage } from './guardThePage'

/** While it is mounted, leaving the screen asks first, as a `Form` with unsent changes does. */
export function AskBeforeLeaving({ question }: { question?: string }) {
  useEffect(guardThePage, [])
  return <span hidden data-unsaved data-question={question} />
}
