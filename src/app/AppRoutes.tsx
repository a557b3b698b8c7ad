import type { ReactNode } from 'react'
import { matchRoutes, Navigate, Route, Routes } from 'react-router'
import { lazyPart } from '@/core/lazyPart'
import { paths } from '@/core/paths'
import { isPublicPath } from '@/core/publicPaths'
import { readStored } from '@/core/storage'
import { ChatRedirect } from './ChatRedirect'
import { firstPath } from './early/firstPath'
import { DevModeGuard, LandingGuard, RequireLogin, StoreRoute } from './guards'
import { LazyPage } from './LazyPage'
import { framedRoutes, openRoutes, type ScreenRoute } from './routeTable'

const ProtectedLayout = lazyPart(() =>
  import('@/shell/ProtectedLayout').then((m) => m.ProtectedLayout),
)
// Built once: a new lazy screen at every render would load and mount anew.
const withScreen = (route: ScreenRoute) => ({ ...route, Screen: lazyPart(route.screen) })
type ReadyRoute = ReturnType<typeof withScreen>
const framed = framedRoutes.map(withScreen)

const open = openRoutes.map(withScreen)

/** Loads the code of the screen at the page's address, and with it that of its frame. */
export async function loadFirstScreen(): Promise<void> {
  const route = matchRoutes([...open, ...framed], firstPath())?.[0]?.route
  if (!route) return
  if (open.includes(route)) await route.Screen.whenLoaded()
  else if (readStored('token') || isPublicPath(window.location.pathname)) {
    await Promise.all([ProtectedLayout.whenLoaded(), route.Screen.whenLoaded()])
  }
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
    // Its own key shows the spinner at once; else the old screen would stay until the code is here.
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
const openElements = open.map(toRoute)
const framedElements = framed.map(toRoute)

/** Only the development server knows this page, and a build made for measuring the controls. */
const gallery =
  (import.meta.env.DEV || import.meta.env.MODE === 'gallery') &&
  toRoute(
    withScreen({
      path: '/controles',
      screen: () => import('./ControlGallery').then((m) => m.ControlGallery),
    }),
  )

export function AppRoutes() {
  return (
    <Routes>
      {openElements}
      {gallery}
      <Route path="/docs" element={<Navigate replace to={paths.faq} />} />
      <Route path="/support" element={<Navigate replace to={paths.faq} />} />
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
        {framedElements}
      </Route>
      <Route path="*" element={<Navigate replace to="/" />} />
    </Routes>
  )
}
