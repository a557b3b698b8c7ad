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

/** A store with buttons to recommend it and, for its staff, to open its till. */
export function MarketStoreCard({
  store,
  where,
  isFirst,
  staffRole = '',
}: {
  store: PublicStoreSummary
  where?: string
  isFirst: boolean
  /** The viewer's role in this store. */
  staffRole?: string
}) {
  const { user } = useAuth()
  const isSeller = POS_ROLES.includes(staffRole.toLowerCase())
  // The role alone doesn't decide: each store sets what its roles may do, and a driver's may have
  // no till.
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
