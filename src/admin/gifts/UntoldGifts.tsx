import { UntoldNotices } from '../shared/UntoldNotices'

export const DIRECT_GIFT = 'direct-gift'

/** The gifts that may have gone out: whoever would send one again has to know. */
export const UntoldGifts = ({ className }: { className?: string }) => (
  <UntoldNotices on={DIRECT_GIFT} title="Este regalo puede haber salido" className={className}>
    Si lo envías otra vez, puede llegar dos veces: pregunta antes a quien lo recibe.
  </UntoldNotices>
)
