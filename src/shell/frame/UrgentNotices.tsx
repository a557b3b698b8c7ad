import { OrderNewsNotice } from './OrderNewsNotice'
import { TableNewsNotice } from './TableNewsNotice'
import { TripNewsNotice } from './TripNewsNotice'
import type { FrameDialogs } from './useFrameDialogs'

export const UrgentNotices = ({ dialogs }: { dialogs: FrameDialogs }) => (
  <>
    <TripNewsNotice dialogs={dialogs} />
    <OrderNewsNotice />
    <TableNewsNotice />
  </>
)
