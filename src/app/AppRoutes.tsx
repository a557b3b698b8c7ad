import type { ReactNode } from 'react'
import { Navigate, Route, Routes, useLocation } from 'react-router'
import { paths } from '@/core/links/paths'
import { lazyPart } from '@/core/screens/lazyPart'
import { readStoreStaff } from '@/store/people/staffPermissions'
import { ChatRedirect } from './ChatRedirect'
import { firstCode, firstScreen } from './early/firstScreen'
import { DevModeGuard, LandingGuard, RequireLogin, StoreRoute } from './guards'
import { LazyPage } from './LazyPage'
import { frame, framedRoutes, near, openRoutes, type ScreenRoute } from './routeTable'

const ProtectedLayout = lazyPart(frame)
// Made only once: a new lazy screen in each render would load and mount again.
const withScreen = (route: ScreenRoute) => ({ ...route, Screen: lazyPart(route.screen) })
type ReadyRoute = ReturnType<typeof withScreen>
const framed = framedRoutes.map(withScreen)

const open = openRoutes.map(withScreen)

/** Loads the first screen of this visit: its code, its frame's code and its first reads. */
export async function loadFirstScreen(): Promise<void> {
  if (!firstScreen) return
  const { route, params } = firstScreen
  const isFramed = framedRoutes.includes(route)
  const { Screen } = (isFramed ? framed : open).find(({ path }) => path === route.path)!
  await Promise.all([
    firstCode,
    isFramed && ProtectedLayout.whenLoaded(),
    Screen.whenLoaded(),
    // Missing code is reported when the screen itself asks for it.
    route.readFirst?.(params, new URLSearchParams(window.location.search)).catch(() => undefined),
    // The screen's guard waits for this.
    route.guard && params.slug && readStoreStaff(params.slug),
  ])
}

function elementOf({ path, Screen, guard }: ReadyRoute): ReactNode {
  if (guard === 'development') {
    return (
      <LazyPage key={path}>
        <DevModeGuard>
          <Screen />
        </DevModeGuard>
      </LazyPage>
    )
  }
  const page = (
    // With its own key, each screen shows its spinner at once, in place of the old screen.
    <LazyPage key={path}>
      <Screen />
    </LazyPage>
  )
  if (path === paths.home) return <LandingGuard>{page}</LandingGuard>
  return guard ? <StoreRoute requiredPermission={guard}>{page}</StoreRoute> : page
}

const toRoute = (route: ReadyRoute) => (
  <Route key={route.path} path={route.path} element={elementOf(route)} />
)

/** This page exists only in development, and in a build for measuring the controls. */
const gallery =
  (import.meta.env.DEV || import.meta.env.MODE === 'gallery') &&
  toRoute(
    withScreen({
      path: '/controles',
      screen: () => import('./ControlGallery').then((m) => m.ControlGallery),
    }),
  )

export function AppRoutes() {
  const { pathname } = useLocation()
  return (
    <Routes>
      {near(pathname, open).map(toRoute)}
      {gallery}
      <Route path="/docs" element={<Navigate replace to={paths.faq} />} />
      <Route path="/support" element={<Navigate replace to={paths.faq} />} />
      <Route path="/messages" element={<Navigate replace to={paths.inbox} />} />
      <Route path="/chatqor" element={<ChatRedirect />} />
      <Route
        element={
          <RequireLogin>
            <LazyPage>
              <ProtectedLayout />
            </LazyPage>
          </RequireLogin>
        }
      >
        {near(pathname, framed).map(toRoute)}
      </Route>
      <Route path="*" element={<Navigate replace to="/" />} />
    </Routes>
  )
}
