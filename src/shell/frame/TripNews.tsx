import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { isTripNews } from '../inbox/messages'
import { inboxQueries } from '../inbox/queries'
import type { FrameDialogs } from './useFrameDialogs'

const TripNewsNotice = lazyPart(() => import('./TripNewsNotice').then((m) => m.TripNewsNotice))

/** Every page has it and few people need it: what it says comes with the first message of a trip. */
export function TripNews({ dialogs }: { dialogs: FrameDialogs }) {
  const { user } = useAuth()
  const { data: messages } = useQuery({ ...inboxQueries.messages(user?.id), enabled: false })
  // It stays then: what it has said must not go once the message is old.
  const [isNeeded, setIsNeeded] = useState(false)
  if (!isNeeded && messages?.some(isTripNews)) setIsNeeded(true)
  return (
    isNeeded && (
      <Extra>
        <TripNewsNotice dialogs={dialogs} />
      </Extra>
    )
  )
}
