import { CallNotice } from './CallNotice'
import { DeskNewsNotice } from './DeskNewsNotice'
import { OfferNotice } from './OfferNotice'
import { OrderNewsNotice } from './OrderNewsNotice'
import { TripNewsNotice } from './TripNewsNotice'
import type { FrameDialogs } from './useFrameDialogs'

export const UrgentNotices = ({ dialogs }: { dialogs: FrameDialogs }) => (
  <>
    <TripNewsNotice dialogs={dialogs} />
    <OrderNewsNotice />
    <CallNotice />
    <DeskNewsNotice />
    <OfferNotice />
  </>
)
