import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { useLatestStore } from '../unread/unread'

/**
 * The store whose chat is offered: the one on the screen, else the one last visited or chosen,
 * else the first one that the user works for.
 */
export function useChatStore(
  userId: string | undefined,
  shownSlug: string | undefined,
  /** The one to which somebody was writing as their last page went. */
  leftSlug: string | undefined,
) {
  const { data: memberships = [] } = useQuery(staffMembershipsQuery(userId))
  const latest = useLatestStore()
  const [remembered, remember] = useState(shownSlug ?? leftSlug)
  /** The store that wrote, when its message is why the chat was opened: it comes before all. */
  const [calling, setCalling] = useState<string>()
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
