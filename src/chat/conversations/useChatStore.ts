import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { staffMembershipsQuery } from '@/store/staffMemberships'

/**
 * The store whose chat is offered: the one on the screen, else the one last visited or chosen,
 * else the first one that the user works for.
 */
export function useChatStore(userId: string | undefined, shownSlug: string | undefined) {
  const { data: memberships = [] } = useQuery(staffMembershipsQuery(userId))
  const [remembered, remember] = useState(shownSlug)
  const [lastShown, setLastShown] = useState(shownSlug)
  if (shownSlug !== lastShown) {
    setLastShown(shownSlug)
    if (shownSlug) remember(shownSlug)
  }
  const chosen = remembered ?? memberships[0]?.store_slug
  return { memberships, chosen, choose: remember, slug: shownSlug ?? chosen }
}
