import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { useLatestStore } from '../unread/unread'

export interface LeftStore {
  /** The store whose chat was open before a reload. */
  storeSlug?: string
  /** The store whose page was shown then. */
  shownSlug?: string
}

/**
 * The store whose chat is offered: the one on the screen, or the one that was last visited or
 * chosen, or the first one that the user works for.
 */
export function useChatStore(
  userId: string | undefined,
  shownSlug: string | undefined,
  left: LeftStore | null,
) {
  const { data: memberships = [] } = useQuery(staffMembershipsQuery(userId))
  const latest = useLatestStore()
  // On the same page as before a reload, the chat goes on with the same store, even another one's.
  const goesOnWith = left?.shownSlug === shownSlug ? left?.storeSlug : undefined
  const [remembered, remember] = useState(goesOnWith ?? shownSlug ?? left?.storeSlug)
  /** The store that has written, if its message opened the chat. It comes before all others. */
  const [calling, setCalling] = useState(goesOnWith)
  const [lastShown, setLastShown] = useState(shownSlug)
  if (shownSlug !== lastShown) {
    setLastShown(shownSlug)
    setCalling(undefined)
    if (shownSlug) remember(shownSlug)
  }
  const chosen = remembered ?? memberships[0]?.store_slug
  return {
    memberships,
    chosen,
    // Last comes the store that the user has written to, so that its chat is found again after a reload.
    slug: calling ?? shownSlug ?? chosen ?? latest,
    /** The store whose chat opens if none has written. */
    usualSlug: shownSlug ?? chosen,
    choose: (slug: string | undefined) => {
      remember(slug)
      setCalling(undefined)
    },
    answer: (slug: string | undefined) => {
      // Noted here: the latest store changes when another answers, while the user writes to this one.
      remember(slug ?? chosen ?? latest)
      setCalling(slug)
    },
  }
}
