import { Construction } from 'lucide-react'
import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react'
import { Navigate, useLocation, useNavigate, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { isPublicPath } from '@/core/session/publicPaths'
import { useAuth, useUnconfirmedSession } from '@/core/session/session'
import { readStored } from '@/core/storage'
import { hideFirstView, showFirstView } from '@/public_site/firstView'
import { useStoreStaff } from '@/store/people/staffPermissions'
import {
  hasDocumentsView,
  hasKitchenAccess,
  hasPosAccess,
  opensDashboard,
} from '@/store/people/staffRights'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { toast, UNTIL_SEEN } from '@/ui/overlays/toast'
import { PageSpinner } from '@/ui/Spinner'

const PasswordModal = lazyPart(() =>
  import('@/accounts/PasswordModal').then((m) => m.PasswordModal),
)

function ToLogin() {
  const { pathname, search } = useLocation()
  return <Navigate replace to={paths.login(pathname + search)} />
}

/**
 * Lets visitors see only the public pages. A sign-in on such a page shows its spinner above it, so
 * that typed text stays. For the same reason, a password that must be changed is asked for on the
 * page itself if somebody signs in there; everywhere else the login does it.
 */
export function RequireLogin({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth()
  const { pathname } = useLocation()
  const [isChecked, setIsChecked] = useState(!loading)
  const [isChangeDeclined, setIsChangeDeclined] = useState(false)
  const declineChange = () => setIsChangeDeclined(true)
  const mustChange = user?.must_change_password
  const [wasLetIn, setWasLetIn] = useState(false)
  if (user && !mustChange && !wasLetIn) setWasLetIn(true)
  if (!loading && !isChecked) setIsChecked(true)
  if (!isChecked) return <PageSpinner isFullScreen />
  const isPublic = isPublicPath(pathname)
  if (!loading && !user && !isPublic) return <ToLogin />
  if (mustChange && (isChangeDeclined || !(isPublic || wasLetIn))) return <ToLogin />
  return (
    <>
      {children}
      {mustChange && (
        <MountOnOpen isOpen onClose={declineChange}>
          <PasswordModal isOpen onClose={declineChange} />
        </MountOnOpen>
      )}
      {loading && (
        <div className="fixed inset-0 z-60 bg-veil/60">
          <PageSpinner isFullScreen />
        </div>
      )}
    </>
  )
}

/** Leads to the lobby, unless a notification has already opened another page. */
function ToLobby() {
  const navigate = useNavigate()
  useEffect(() => {
    if (window.location.pathname === paths.home) void navigate(paths.lobby, { replace: true })
  }, [navigate])
  return null
}

/**
 * The landing page is for visitors: a user with a session goes on to the lobby without seeing it.
 */
export function LandingGuard({ children }: { children: ReactNode }) {
  const { user, loading } = useAuth()
  // The Android application starts on this page, also offline. The login then says so.
  const isUnconfirmed = useUnconfirmedSession() !== null
  const isVisitor = !user && !isUnconfirmed && !(loading && readStored('token'))
  useLayoutEffect(() => {
    if (isVisitor) showFirstView()
    return hideFirstView
  }, [isVisitor])
  if (isVisitor) return children
  return user || isUnconfirmed ? <ToLobby /> : <PageSpinner isFullScreen />
}

const STORE_RIGHTS = {
  dashboard: opensDashboard,
  pos: hasPosAccess,
  invoices: hasDocumentsView,
  kitchen: hasKitchenAccess,
}
export type StoreRight = keyof typeof STORE_RIGHTS

const LOST = 'Ya no tienes acceso a esa página de la tienda'

function ToShop({ path, hadRight }: { path: string; hadRight: boolean }) {
  useEffect(() => {
    if (hadRight) toast.error(LOST, UNTIL_SEEN)
  }, [hadRight])
  return <Navigate replace to={path} />
}

export function StorePermissionGuard({
  storeSlug,
  storeId = storeSlug,
  requiredPermission = 'dashboard',
  children,
}: {
  storeSlug: string
  storeId?: string
  requiredPermission?: StoreRight
  children: ReactNode
}) {
  const { user } = useAuth()
  const isPlatformStaff = user?.roles.some((role) => role === 'admin' || role === 'mavo') ?? false
  const staff = useStoreStaff(user && !isPlatformStaff ? storeId : '')
  const hasRight = Boolean(staff.data && STORE_RIGHTS[requiredPermission]?.(staff.data))
  const door = `${storeId} ${requiredPermission}`
  // A user who loses the right at work is told why their till becomes the public shop.
  const [passed, setPassed] = useState('')
  if (hasRight && passed !== door) setPassed(door)
  // The notice goes once the right is back: it would seem to concern the present page.
  useEffect(() => {
    if (hasRight) toast.dismiss(LOST)
  }, [hasRight])
  if (!user) return <ToLogin />
  if (isPlatformStaff || hasRight) return children
  // The right may have been given since the last refusal.
  if (staff.isPending || staff.isFetching) return <PageSpinner isFullScreen />
  return <ToShop path={paths.store(storeSlug || storeId)} hadRight={passed === door} />
}

/** Guards the staff pages of the store in the path. */
export function StoreRoute({
  requiredPermission,
  children,
}: {
  requiredPermission?: StoreRight
  children: ReactNode
}) {
  const { slug } = useParams()
  if (!slug) return <p>Store slug not found</p>
  return (
    <StorePermissionGuard storeSlug={slug} requiredPermission={requiredPermission}>
      {children}
    </StorePermissionGuard>
  )
}

/** Shows screens in development only to their testers. */
export function DevModeGuard({ children }: { children: ReactNode }) {
  const { loading, isTester } = useAuth()
  if (loading) return <PageSpinner isFullScreen />
  if (isTester()) return children
  return (
    <div className="grid min-h-[60vh] place-content-center">
      <EmptyState
        icon={<Construction />}
        title={<h1 className="text-title">Dizurede Zezad - Acceso Restringido</h1>}
        action={
          <Button onClick={() => window.location.assign(paths.games)}>Volver a Juegos</Button>
        }
      >
        Este modo está en desarrollo. Solo usuarios autorizados pueden acceder.
      </EmptyState>
    </div>
  )
}
