import { ScanLine, Share2 } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasPosAccess } from '@/store/people/staffRights'
import type { PublicStoreSummary } from '@/store/publicStores'
import { Button, buttonClass } from '@/ui/Button'
import { DeliveryMark } from './DeliveryMark'
import { shareStoreLink } from './shareStoreLink'
import { StoreCard } from './StoreCard'

const POS_ROLES = ['owner', 'admin', 'manager', 'seller', 'waiter', 'delivery', 'mesonero']

/** A store that anybody can recommend from here, and whose staff go straight to its till. */
export function MarketStoreCard({
  store,
  where,
  isFirst,
  staffRole = '',
}: {
  store: PublicStoreSummary
  where?: string
  isFirst: boolean
  /** What the viewer is in this store. */
  staffRole?: string
}) {
  const { user } = useAuth()
  const isSeller = POS_ROLES.includes(staffRole.toLowerCase())
  // A store decides what its roles may do: whoever only drives for it has no till.
  const { data: staff } = useStoreStaff(isSeller ? store.slug : '')
  const [isSharing, setIsSharing] = useState(false)
  const share = async () => {
    if (isSharing) return
    setIsSharing(true)
    await shareStoreLink(store, user?.my_referrer_code || user?.username)
    setIsSharing(false)
  }
  return (
    <StoreCard
      store={store}
      note={where}
      tourTarget={isFirst ? 'market-store-card' : undefined}
      mark={store.can_do_delivery && <DeliveryMark />}
      actions={
        <>
          {isSeller && (!staff || hasPosAccess(staff)) && (
            <Link to={paths.pos(store.slug)} className={buttonClass({ size: 'small' })}>
              <ScanLine /> POS
            </Link>
          )}
          <Button
            size="small"
            icon={<Share2 className={isSharing ? 'animate-pulse' : undefined} />}
            className="bg-veil/75! px-3! text-white!"
            onClick={() => void share()}
          >
            Compartir
          </Button>
        </>
      }
    />
  )
}
