import { useEffect, useEffectEvent, useState } from 'react'
import { canPollNow } from '@/core/net/polling'
import { useAuth } from '@/core/session/session'

const TURN_MS = 3000
const PATIENCE_MS = 300_000

/** While `isOn`, reads the profile until it has a Telegram id. Returns whether it is still waiting. */
export function useLinkWatch(isOn: boolean, onLinked: () => void): boolean {
  const { refreshUser } = useAuth()
  const [hasGivenUp, setHasGivenUp] = useState(false)
  const isLinked = useEffectEvent(async () => Boolean((await refreshUser())?.tg_id))
  const tell = useEffectEvent(onLinked)

  useEffect(() => {
    if (!isOn) return
    let isOver = false
    let readsOnTheirWay = 0
    const look = async () => {
      readsOnTheirWay += 1
      const isFound = await isLinked()
      readsOnTheirWay -= 1
      if (!isFound || isOver) return
      isOver = true
      tell()
    }
    const turns = setInterval(() => {
      if (canPollNow() && readsOnTheirWay === 0) void look()
    }, TURN_MS)
    const patience = setTimeout(() => {
      clearInterval(turns)
      setHasGivenUp(true)
    }, PATIENCE_MS)
    // A phone pauses the page while its user is in Telegram, so it looks again on their return.
    const onReturn = () => document.visibilityState === 'visible' && void look()
    document.addEventListener('visibilitychange', onReturn)
    return () => {
      isOver = true
      clearInterval(turns)
      clearTimeout(patience)
      document.removeEventListener('visibilitychange', onReturn)
    }
  }, [isOn])

  return isOn && !hasGivenUp
}
