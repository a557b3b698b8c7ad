import { QueryClientProvider } from '@tanstack/react-query'
import { useEffect } from 'react'
import { BrowserRouter } from 'react-router'
import { Extra } from '@/core/Extra'
import { lazyPart } from '@/core/lazyPart'
import { appQueryClient } from '@/core/queryClient'
import { AuthProvider } from '@/core/session'
import { SocketProvider } from '@/core/socket'
import { TutorialProvider } from '@/tours/TutorialProvider'
import { CartProvider } from '@/storefront/CartProvider'
import { ToastHost } from '@/ui/ToastHost'
import { AppRoutes } from './AppRoutes'
import { OfflineNotice } from './OfflineNotice'
import { ScrollToTop } from './ScrollToTop'
import { runAppStartup } from './startup'

const RouteSeo = lazyPart(() => import('./RouteSeo').then((m) => m.RouteSeo))

export function App() {
  useEffect(runAppStartup, [])
  return (
    <QueryClientProvider client={appQueryClient}>
      <AuthProvider>
        <CartProvider>
          <SocketProvider>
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
