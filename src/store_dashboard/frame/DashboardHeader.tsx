/*
 * Draws the bar above the dashboard, with the store's name, a way back and links to the public
 * shop and the point of sale. The staff record is read here to decide whether the link to the
 * point of sale is shown.
 */
import { ArrowLeft, Store } from 'lucide-react'
import { Link, useNavigate } from 'react-router'
import { atName } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { DashboardTabProps } from '@/store/dashboard'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasPosAccess } from '@/store/people/staffRights'
import { Avatar } from '@/ui/Avatar'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { WorkHeader } from '@/ui/WorkHeader'

export function DashboardHeader({ dashboard: { store } }: DashboardTabProps) {
  // The back button steps through the browser's history, so it leads to wherever the user came
  // from and not to a fixed page.
  const navigate = useNavigate()
  // While this is undefined or null the link to the point of sale is shown. It disappears once a
  // record arrives that does not grant that right, so hiding depends on a loaded record.
  const { data: staff } = useStoreStaff(store.slug)
  return (
    <WorkHeader
      title={store.name}
      note={[atName(store.slug), 'Panel de tienda'].filter(Boolean).join(' • ')}
      start={
        <>
          <IconButton
            isPlain
            label="Volver"
            icon={<ArrowLeft />}
            className="-mr-1 max-md:hidden"
            onClick={() => void navigate(-1)}
          />
          <Avatar name={store.name || 'T'} className="max-[23.5rem]:hidden" />
        </>
      }
    >
      <Link
        to={paths.store(store.slug)}
        className={cx(buttonClass({ look: 'quiet', size: 'small' }), 'max-sm:px-2.5')}
      >
        <Store className="sm:hidden" />
        <span className="max-sm:sr-only">Ver tienda pública</span>
      </Link>
      {(!staff || hasPosAccess(staff)) && (
        <Link to={paths.pos(store.slug)} className={buttonClass({ size: 'small' })}>
          Ir al POS
        </Link>
      )}
    </WorkHeader>
  )
}
