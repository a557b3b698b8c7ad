import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { createListeners } from '@/ui/listeners'

/** What somebody waits for right now. */
export interface News {
  id: string
  text: string
  /** When it was said, as the back end names it. */
  at: string | undefined
  /** Also said to whoever has a dialog open. */
  isCall: boolean
  /** Leads to where it is answered. */
  onShow: () => unknown
}

const { watch, tell } = createListeners()
let said: News[] = []

function publish(next: News[]): void {
  said = next
  tell()
}

/** Says something that is no message of the inbox in the frame's line, over any page, for as long as it is given. */
export function useNews(news: News | null): void {
  const { id, text } = news ?? {}
  const show = useEffectEvent(() => news?.onShow())
  const say = useEffectEvent(() => {
    if (!news) return
    const own = { ...news, onShow: () => show() }
    publish([...said, own])
    return () => publish(said.filter((one) => one !== own))
  })
  useEffect(() => say(), [id, text])
}

export const useSaidNews = (): News[] => useSyncExternalStore(watch, () => said)
