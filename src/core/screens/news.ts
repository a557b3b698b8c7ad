import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { createListeners } from '@/ui/listeners'
import { useIsHidden } from '@/ui/overlays/layers'

/** A notice of something that the user is waiting for right now. */
export interface News {
  id: string
  text: string
  /** The moment of the event, as the back end names it. */
  at: string | undefined
  /** Whether it also shows over an open dialog. */
  isCall: boolean
  /** Opens the place where the user can react. */
  onShow: () => unknown
}

const { watch, tell } = createListeners()
let said: News[] = []

function publish(next: News[]): void {
  said = next
  tell()
}

/** Shows a notice in the frame's line while it is given: for news without an inbox message. */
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

let onScreen: string[] = []

/**
 * Says that a screen shows how a trip or an order stands, by the trip's id or as `la-espiga/307`:
 * urgent messages about it count as read.
 */
export function useOnScreen(matter: string): void {
  const isHidden = useIsHidden()
  useEffect(() => {
    if (isHidden) return
    onScreen = [...onScreen, matter]
    tell()
    return () => {
      onScreen = onScreen.toSpliced(onScreen.indexOf(matter), 1)
      tell()
    }
  }, [matter, isHidden])
}

export const useMattersOnScreen = (): string[] => useSyncExternalStore(watch, () => onScreen)
