import { useEffect, useEffectEvent } from 'react'
import { tabArea } from '@/core/session/privateDraft'
import { readStoredJson, writeStored } from '@/core/storage'
import { toast } from '@/ui/overlays/toast'

/** A line that can't wait until its reader looks at the right screen. */
export interface News {
  /** What arrives twice under one name is said once. */
  id: string
  text: string
  tone?: 'success' | 'error'
  /** "Ver": puts what it is about on top of all that is open. False, as of `goTo`: its reader stays. */
  onShow: () => boolean | void
  /** Follows, unless its reader stays: then the line does, too. */
  onShown?: () => void
}

const HEARD = 'tq_news_heard'
const MOST_KEPT = 50
let heard = readStoredJson<string[]>(HEARD, tabArea()) ?? []

/** A phone may drop a hidden page, and with it what nobody has read yet. */
function keepOnceShown(): void {
  if (!document.hidden) return void writeStored(HEARD, heard, tabArea())
  document.addEventListener('visibilitychange', keepOnceShown, { once: true })
}

export const wasHeard = (id: string): boolean => heard.includes(id)

/** Whoever shows what news would say calls this: they go, or never come. */
export function noteHeard(id: string): void {
  if (!wasHeard(id)) {
    heard = [id, ...heard].slice(0, MOST_KEPT)
    keepOnceShown()
  }
  toast.dismiss(id)
}

/**
 * Says `news` over any dialog, until it is answered or taken away, also after a reload: the phone may
 * be in a pocket. Once there is none, because it was seen elsewhere or is over, it goes by itself.
 */
export function useNews(news: News | null): void {
  const id = news?.id
  const say = useEffectEvent(() => {
    if (!news || wasHeard(news.id)) return
    const { tone, text, onShow, onShown } = news
    const show = tone ? toast[tone] : toast
    const put = () =>
      show(text, {
        id: news.id,
        duration: Infinity,
        onClose: () => noteHeard(news.id),
        action: { label: 'Ver', onClick: look },
      })
    const look = () => {
      if (onShow() !== false) return onShown?.()
      heard = heard.filter((one) => one !== news.id)
      keepOnceShown()
      put()
    }
    put()
  })
  useEffect(() => {
    if (!id) return
    say()
    return () => toast.dismiss(id)
  }, [id])
}
