import { useEffect } from 'react'
import { sendLeftScores } from './defence/sendScore'
import { sendLeftResults } from './story/useStory'

/** Sends the results of won games that an earlier visit couldn't send. */
export function LeftResults() {
  useEffect(() => {
    sendLeftScores()
    sendLeftResults()
  }, [])
  return null
}
