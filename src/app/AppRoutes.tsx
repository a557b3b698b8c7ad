import type { ReactNode } from 'react'
import { matchRoutes, Navigate, Route, Routes } from 'react-router'
import { lazyPart } from '@/core/lazyPart'
import { isPublicPath } from '@/core/publicPaths'
import { readStored } from '@/core/storage'
import { ChatRedirect } from './ChatRedirect'
import { DevModeGuard, RequireLogin, StoreRoute } from './guards'
import { LazyPage } from './LazyPage'
import { framedRoutes, openRoutes, type ScreenRoute } from './routeTable'

const loadFrame = () => import('@/shell/ProtectedLayout').then((m) => m.ProtectedLayout)
const ProtectedLayout = lazyPart(loadFrame)

/** The code of the frame and the screen comes together, and while a session is checked. */
function loadAhead(): void {
  const [match] = matchRoutes(framedRoutes, window.location) ?? []
  if (!match || !(readStored('token') || isPublicPath(window.location.pathname))) return
  // A failure shows when the screen itself asks for the code.
  Promise.all([loadFrame(), match.route.screen()]).catch(() => undefined)
}
loadAhead()

function elementOf({ path, screen, guard }: ScreenRoute): ReactNode {
  const Screen = lazyPart(screen)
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
  return guard ? <StoreRoute requiredPermission={guard}>{page}</StoreRoute> : page
}

const toRoute = (route: ScreenRoute) => (
  <Route key={route.path} path={route.path} element={elementOf(route)} />
)
// Built once: a new lazy screen at every render would load and mount anew.
const openElements = openRoutes.map(toRoute)
const framedElements = framedRoutes.map(toRoute)

/** Only the development server knows this page. */
const gallery = import.meta.env.DEV && (
  <Route
    path="/controles"
    element={elementOf({
      path: '/controles',
      screen: () => import('./ControlGallery').then((m) => m.ControlGallery),
    })}
  />
)

export function AppRoutes() {
  return (
    <Routes>
      {openElements}
      {gallery}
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
