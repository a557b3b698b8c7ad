/*
 * Mounts the notices side by side. Only the trip notice is handed the dialogs, with which it opens
 * the reader's own ride over the current page.
 */
import { CallNotice } from './CallNotice'
import { DeskNewsNotice } from './DeskNewsNotice'
import { OfferNotice } from './OfferNotice'
import { OrderNewsNotice } from './OrderNewsNotice'
import { TripNewsNotice } from './TripNewsNotice'
import type { FrameDialogs } from './useFrameDialogs'

export function UrgentNotices({ dialogs }: { dialogs: FrameDialogs }) {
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
