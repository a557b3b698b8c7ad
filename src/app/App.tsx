/*
 * Puts the application together: providers for server data, the session, the cart and the live
 * connection enclose the router, and the router encloses the screens. The order matters to what
 * reads them. `RestingRows` needs the session but no address, so it stays outside the router,
 * while `RouteSeo` and `ScrollToTop` read the address and must be inside it.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { useEffect } from 'react'
import { BrowserRouter } from 'react-router'
import { appQueryClient } from '@/core/net/queryClient'
import { SocketProvider } from '@/core/net/socket'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { AuthProvider } from '@/core/session/session'
import { CartProvider } from '@/storefront/CartProvider'
import { TutorialProvider } from '@/tours/TutorialProvider'
import { ToastHost } from '@/ui/overlays/ToastHost'
import { AppRoutes } from './AppRoutes'
import { OfflineNotice } from './OfflineNotice'
import { RestingRows } from './RestingRows'
import { ScrollToTop } from './ScrollToTop'
import { runAppStartup } from './startup'

const RouteSeo = lazyPart(() => import('./RouteSeo').then((m) => m.RouteSeo))

export function App() {
  // Runs after the first render is on the page. React would take a function returned by
  // `runAppStartup` as the clean-up.
  useEffect(runAppStartup, [])
  return (
    <QueryClientProvider client={appQueryClient}>
      <AuthProvider>
        <CartProvider>
          <SocketProvider>
            <RestingRows />
            <BrowserRouter>
              <Extra>
                <RouteSeo />
              </Extra>
              <ScrollToTop />
              <TutorialProvider>
                <div className="glow min-h-dvh">
                  <ToastHost />
                  <OfflineNotice />
                  <AppRoutes />
                </div>
              </TutorialProvider>
            </BrowserRouter>
          </SocketProvider>
        </CartProvider>
      </AuthProvider>
    </QueryClientProvider>
  )
}
