import { useEffect, useEffectEvent } from 'react'
import { tabUserId } from '@/core/session/storedSession'
import { readStoredJson, writeStored } from '@/core/storage'
import { endTour } from '@/ui/overlays/closeRequests'
import { currentToasts, toast } from '@/ui/overlays/toast'
import { onceShown } from './onceShown'

/** A line that can't wait until its reader looks at the right screen. */
export interface News {
  /** What arrives twice under one name is said once. */
  id: string
  /** Empty for what only the bell counts, until it is seen. */
  text: string
  tone?: 'success' | 'error'
  /** "Ver": puts what it is about on top of all that is open. False, as of `goTo`: its reader stays. */
  onShow: () => boolean | void
  /** Follows, unless its reader stays: then the line does, too. */
  onShown?: () => void
}

const HEARD = 'tq_news_heard'
const MOST_KEPT = 50
/** On this device: an application that begins anew is another tab, and would say it every morning. */
const readHeard = () => readStoredJson<string[]>(HEARD) ?? []
let heard = readHeard()
/** A couple shares a phone, and one pays what the other ordered: both have to hear that it was cancelled. */
const ownName = (id: string) => `${tabUserId()}:${id}`

const keepOnceShown = () => onceShown(() => writeStored(HEARD, heard))

export const wasHeard = (id: string): boolean => heard.includes(ownName(id))

// Closed in one tab, it is said by none of them.
globalThis.window?.addEventListener?.('storage', ({ key }) => {
  if (key !== HEARD) return
  heard = readHeard()
  for (const { id } of currentToasts()) if (wasHeard(id)) toast.dismiss(id)
})

function end(id: string): void {
  if (!wasHeard(id)) {
    heard = [...new Set([ownName(id), ...heard, ...readHeard()])].slice(0, MOST_KEPT)
    keepOnceShown()
  }
  toast.dismiss(id)
}

function unhear(id: string): void {
  heard = heard.filter((one) => one !== ownName(id))
  keepOnceShown()
}

/** What was on screen itself. Of what was only closed, the inbox goes on counting the message. */
const seen = new Set<string>()
const followers = new Map<string, () => void>()

/** Whoever shows what news would say calls this: they go, or never come, and count as read. */
export function noteHeard(id: string): void {
  end(id)
  seen.add(ownName(id))
  const follow = followers.get(id)
  followers.delete(id)
  if (follow) onceShown(follow)
}

/** It is no longer so: should it come to that again, it is said again. */
export function forgetNews(id: string): void {
  seen.delete(ownName(id))
  if (wasHeard(id)) unhear(id)
}

/**
 * Says `news` over any dialog, until it is answered or taken away, also after a reload: the phone may
 * be in a pocket. Once there is none, because it was seen elsewhere or is over, it goes by itself.
 */
export function useNews(news: News | null): void {
  const { id, text } = news ?? {}
  const latest = useEffectEvent(() => news)
  const say = useEffectEvent(() => {
    if (!news?.text || wasHeard(news.id)) return
    const show = news.tone ? toast[news.tone] : toast
    const put = () =>
      show(news.text, {
        id: news.id,
        duration: Infinity,
        onClose: () => end(news.id),
        action: { label: 'Ver', onClick: look },
      })
    const look = () => {
      // The message that tells of it may have come since: unread, it is said again on their other device.
      const { onShow, onShown } = latest() ?? news
      if (onShow() !== false) {
        endTour()
        return onShown?.()
      }
      unhear(news.id)
      put()
    }
    put()
  })
  const follow = useEffectEvent(() => news?.onShown?.())
  useEffect(() => {
    if (!id) return
    if (seen.has(ownName(id))) onceShown(() => follow())
    else followers.set(id, () => follow())
    return () => {
      followers.delete(id)
      toast.dismiss(id)
    }
  }, [id])
  useEffect(() => {
    if (id) say()
  }, [id, text])
}

/** For each one of several. */
export function SayNews({ news }: { news: News }): null {
  useNews(news)
  return null
}
