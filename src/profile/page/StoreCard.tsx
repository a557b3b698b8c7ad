/*
 * Draws one store as a card with its logo, the user's job there and a grid of links. The role from
 * the membership entry gives a first answer on what to show, and the staff rights, which are
 * loaded separately, refine it once they arrive. Sharing sits in the same grid, but its menu is a
 * part that loads late.
 */
import {
  ChartColumn,
  type LucideIcon,
  Package,
  ScanLine,
  Settings,
  Share2,
  Store,
} from 'lucide-react'
import { Link } from 'react-router'
import { mediaUrlVersioned } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { LatePopup } from '@/core/screens/LatePopup'
import { lazyPart } from '@/core/screens/lazyPart'
import { jobName } from '@/store/people/jobs'
import type { StoreStaffEntry } from '@/store/people/staffMemberships'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasPosAccess, hasSettingsManage, opensDashboard } from '@/store/people/staffRights'
import { Avatar } from '@/ui/Avatar'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { manages, sells } from './storeRoles'

const StoreShareMenu = lazyPart(() => import('./StoreShareMenu').then((m) => m.StoreShareMenu))

/**
 * Shared by the links and the share button, so that they line up in one grid. The class "group" is
 * what lets the hover style in Sign react to the whole action.
 */
const ACTION =
  'group grid content-start justify-items-center gap-1.5 rounded-field text-center text-note font-semibold'

const Sign = ({ icon: Icon, isMain = false }: { icon: LucideIcon; isMain?: boolean }) => (
  <span
    className={cx(
      'grid size-12 place-items-center rounded-2xl transition-[filter] duration-150 group-hover:brightness-110',
      isMain ? 'bg-accent text-on-accent' : 'border border-line/50 bg-raised',
    )}
  >
    <Icon className="size-5" />
  </span>
)

interface StoreProps {
  entry: StoreStaffEntry
  referrerCode: string | null | undefined
}

/** A store where the user works, with links to what their role may use. */
export function StoreCard({ entry, referrerCode }: StoreProps) {
  // updated_at also versions the logo's address, so that a changed logo gets a new one; the logo's
  // own address, then the id, fill in when it is missing.
  const { id, store_slug: slug, store_name, role, logo_url, updated_at } = entry
  const isManager = manages(entry)
  // A store can change the rights of its roles: field sellers may have a dashboard and no till.
  const { data: staff } = useStoreStaff(role === 'owner' ? '' : slug)
  // While the rights are unknown the role alone decides: a seller sees the till at first, and
  // loses it if the loaded rights deny it.
  const hasTill = sells(entry) && (!staff || hasPosAccess(staff))
  // Holds all the ways, then drops the closed ones. A manager whose rights haven't loaded gets all
  // five; a seller in the same state gets the store and the till, plus the dashboard if
  // opensDashboard agrees. The labels serve as React keys, so they must stay distinct.
  const ways = [
    { label: 'Ver tienda', icon: Store, to: paths.store(slug), isOpen: true },
    {
      label: 'Panel de tienda',
      icon: ChartColumn,
      to: paths.dashboard(slug),
      isOpen: isManager || opensDashboard(staff),
    },
    { label: 'Productos', icon: Package, to: paths.dashboard(slug, 'products'), isOpen: isManager },
    {
      label: 'Configuración',
      icon: Settings,
      to: paths.dashboard(slug, 'settings'),
      isOpen: isManager && (!staff || hasSettingsManage(staff)),
    },
    { label: 'Ir al POS', icon: ScanLine, to: paths.pos(slug), isOpen: hasTill, isMain: true },
  ].filter(({ isOpen }) => isOpen)

  return (
    <Card className="grid grid-cols-1 gap-4">
      <div className="flex items-center gap-3">
        <Avatar
          isSquare
          name={store_name || 'T'}
          src={mediaUrlVersioned(logo_url, updated_at || logo_url || id)}
          className="size-12"
        />
        <div className="min-w-0">
          <h3 className="truncate font-semibold">{store_name}</h3>
          <p className="truncate text-note text-soft">
            @{slug} · {jobName(role)}
          </p>
        </div>
      </div>
      <div className="grid grid-cols-3 gap-y-3 sm:grid-cols-6">
        <ShareButton {...{ entry, referrerCode }} />
        {ways.map(({ label, icon, to, isMain }) => (
          <Link key={label} to={to} className={ACTION}>
            <Sign {...{ icon, isMain }} />
            {label}
          </Link>
        ))}
      </div>
    </Card>
  )
}

/**
 * Disabled without a slug, because the shared link is built from it. The trigger is handed on to
 * the menu, so the loaded menu hangs on the same button.
 */
const ShareButton = (store: StoreProps) => (
  <LatePopup
    part={StoreShareMenu}
    trigger={
      <button type="button" disabled={!store.entry.store_slug} className={ACTION}>
        <Sign icon={Share2} />
        Compartir
      </button>
    }
  >
    {(trigger) => <StoreShareMenu {...store} trigger={trigger} />}
  </LatePopup>
)
