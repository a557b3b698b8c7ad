/*
 * Works in two steps: the user's memberships tell whether this store is among them, and then the
 * rights in it choose the link. Until both answers are in, or without a fitting right, nothing is
 * drawn.
 */
import { useQuery } from '@tanstack/react-query'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasInventoryManage, hasPosAccess } from '@/store/people/staffRights'
import type { Store } from '@/store/records'
import { buttonClass } from '@/ui/Button'

/** Leads the store's staff to the part of the back office that they use most. */
export function StaffShortcut({ store: { id, slug } }: { store: Store }) {
  const { user } = useAuth()
  const { data: memberships } = useQuery(staffMembershipsQuery(user?.id))
  // Rights are read only for staff.
  const isStaff = memberships?.some(({ store_slug }) => store_slug === slug) ?? false
  const { data: staff } = useStoreStaff(user && isStaff ? String(id) : '')
  // The order decides for someone with both rights: products win over the POS. With neither right
  // this is false, which React draws as nothing.
  const shortcut = hasInventoryManage(staff)
    ? { label: 'Productos', path: paths.dashboard(slug, 'products') }
    : hasPosAccess(staff) && { label: 'POS', path: paths.pos(slug) }
  return (
    shortcut && (
      <span className="absolute top-4 right-4">
        <Link to={shortcut.path} className={buttonClass({ size: 'small' })}>
          {shortcut.label}
        </Link>
      </span>
    )
  )
}
