import { useEffect } from 'react'
import { sendLeftScores } from './defence/sendScore'
import { sendLeftResults } from './story/useStory'

/** Delivers what an earlier visit has won and couldn't send. */
export function LeftResults() {
  useEffect(() => {
    sendLeftScores()
    sendLeftResults()
  }, [])
  return null
}
