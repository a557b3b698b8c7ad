import { UntoldNotices } from '../shared/UntoldNotices'

export const DIRECT_GIFT = 'direct-gift'

/** Gifts whose sending got no answer. They may have arrived, so they shouldn't simply be sent again. */
export const UntoldGifts = ({ className }: { className?: string }) => (
  <UntoldNotices on={DIRECT_GIFT} title="Este regalo puede haber salido" className={className}>
    Si lo envías otra vez, puede llegar dos veces: pregunta antes a quien lo recibe.
  </UntoldNotices>
)
