import { QueryClientProvider } from '@tanstack/react-query'
import { createHead, UnheadProvider } from '@unhead/react/client'
import { useEffect } from 'react'
import { BrowserRouter } from 'react-router'
import { appQueryClient } from '@/core/queryClient'
import { AuthProvider } from '@/core/session'
import { SocketProvider } from '@/core/socket'
import { TutorialProvider } from '@/tours/TutorialProvider'
import { CartProvider } from '@/storefront/CartProvider'
import { ToastHost } from '@/ui/ToastHost'
import { AppRoutes } from './AppRoutes'
import { OfflineNotice } from './OfflineNotice'
import { RouteSeo } from './RouteSeo'
import { ScrollToTop } from './ScrollToTop'
import { runAppStartup } from './startup'

const head = createHead()

export function App() {
  useEffect(runAppStartup, [])
  return (
    <QueryClientProvider client={appQueryClient}>
      <UnheadProvider head={head}>
        <AuthProvider>
          <CartProvider>
            <SocketProvider>
              <BrowserRouter>
                <RouteSeo />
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
      </UnheadProvider>
    </QueryClientProvider>
  )
}
