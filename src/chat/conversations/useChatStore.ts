import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { useLatestStore } from '../unread/unread'

export interface LeftStore {
  /** To which somebody was writing as their last page went. */
  storeSlug?: string
  /** Whose page that was. */
  shownSlug?: string
}

/**
 * The store whose chat is offered: the one on the screen, else the one last visited or chosen,
 * else the first one that the user works for.
 */
export function useChatStore(
  userId: string | undefined,
  shownSlug: string | undefined,
  left: LeftStore | null,
) {
  const { data: memberships = [] } = useQuery(staffMembershipsQuery(userId))
  const latest = useLatestStore()
  // Whoever answers one store on the page of another goes on with that one.
  const goesOnWith = left?.shownSlug === shownSlug ? left?.storeSlug : undefined
  const [remembered, remember] = useState(goesOnWith ?? shownSlug ?? left?.storeSlug)
  /** The store that wrote, when its message is why the chat was opened: it comes before all. */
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
    // Whoever asked a store something finds its chat again after a reload, though not first.
    slug: calling ?? shownSlug ?? chosen ?? latest,
    /** The store whose chat opens when none is calling. */
    usualSlug: shownSlug ?? chosen,
    choose: (slug: string | undefined) => {
      remember(slug)
      setCalling(undefined)
    },
    answer: (slug: string | undefined) => {
      // The latest is another one as soon as that answers, while its reader writes to this one.
      remember(slug ?? chosen ?? latest)
      setCalling(slug)
    },
  }
}
