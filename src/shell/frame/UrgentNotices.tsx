import { useEffect, useEffectEvent } from 'react'
import { canPollNow } from '@/core/net/polling'
import { currentToasts } from '@/ui/overlays/toast'
import { useInbox } from '../inbox/useInbox'
import { CallNotice } from './CallNotice'
import { DeskNewsNotice } from './DeskNewsNotice'
import { OfferNotice } from './OfferNotice'
import { OrderNewsNotice } from './OrderNewsNotice'
import { TripNewsNotice } from './TripNewsNotice'
import type { FrameDialogs } from './useFrameDialogs'

const LOOK_AGAIN_MS = 60_000

/** Nobody tells this device what its owner has read on another one: it would go on saying it. */
function useReadElsewhere(): void {
  const { isCounted, catchUp } = useInbox()
  const look = useEffectEvent(() => {
    if (isCounted && canPollNow() && currentToasts().length > 0) void catchUp()
  })
  useEffect(() => {
    const timer = setInterval(() => look(), LOOK_AGAIN_MS)
    const onReturn = () => look()
    document.addEventListener('visibilitychange', onReturn)
    return () => {
      clearInterval(timer)
      document.removeEventListener('visibilitychange', onReturn)
    }
  }, [])
}

export function UrgentNotices({ dialogs }: { dialogs: FrameDialogs }) {
  useReadElsewhere()
  return (
    <>
      <TripNewsNotice dialogs={dialogs} />
      <OrderNewsNotice />
      <CallNotice />
      <DeskNewsNotice />
      <OfferNotice />
    </>
  )
}
