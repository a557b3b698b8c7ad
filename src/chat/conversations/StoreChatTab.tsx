import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { Suspense, useState } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { getBackendErrorMessage } from '@/core/net/failures'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { storeBrandingQuery } from '@/store/storeBranding'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { PageSpinner } from '@/ui/Spinner'
import { SignInLink } from '../messages/SignInLink'
import { chatQueries } from '../queries'
import { type Side, useUnread } from '../unread/unread'
import { UnreadDot } from '../unread/UnreadDot'
import { ChatTitle } from '../window/SocketChat'
import { CustomerConversation } from './CustomerConversation'

const StoreStaffInbox = lazyPart(() => import('../StoreStaffInbox').then((m) => m.StoreStaffInbox))

/** The user's own conversation with a store; its staff can switch to the customers' ones. */
export function StoreChatTab({ storeSlug }: { storeSlug: string }) {
  const { user, isAdmin } = useAuth()
  const branding = useQuery(storeBrandingQuery(storeSlug))
  const store = branding.data
  const staffCheck = useQuery({
    ...chatQueries.isStaff(store?.id, user?.id),
    placeholderData: keepPreviousData,
  })
  const isStaff = user !== null && staffCheck.data === true
  const [chosenView, setView] = useState<Side>('customer')
  const unread = useUnread().filter(({ storeId }) => sameId(storeId, store?.id))
  const view = isStaff ? chosenView : 'customer'
  if (view !== chosenView) setView(view)

  const content = () => {
    if (branding.isPending) {
      return <EmptyState title="Cargando tienda...">Espera un momento.</EmptyState>
    }
    if (isStaff && staffCheck.isPlaceholderData) {
      return <EmptyState title="Cargando información de staff…" />
    }
    if (!store?.id) {
      return (
        <EmptyState
          title="No se pudo cargar la tienda."
          action={
            <Button look="quiet" onClick={() => void branding.refetch()}>
              Reintentar
            </Button>
          }
        >
          Intenta recargar la página.
        </EmptyState>
      )
    }
    if (!user) {
      return (
        <EmptyState title="Inicia sesión para chatear con esta tienda" action={<SignInLink />}>
          Podrás enviar mensajes al equipo y recibir respuestas aquí mismo.
        </EmptyState>
      )
    }
    if (view === 'staff') {
      return (
        <Suspense fallback={<PageSpinner />}>
          <StoreStaffInbox
            embedded
            storeId={store.id}
            storeSlug={storeSlug}
            storeLogo={store.logo_url}
            storeName={store.name || 'la tienda'}
          />
        </Suspense>
      )
    }
    return (
      <CustomerConversation
        key={store.id}
        {...{ store, storeSlug, user }}
        hearsOthers={isStaff || isAdmin()}
        staffError={
          staffCheck.error &&
          getBackendErrorMessage(
            staffCheck.error,
            'Error al verificar rol de staff para esta tienda.',
          )
        }
      />
    )
  }

  const viewLabel = (name: Side, text: string) => (
    <>
      {text}
      {view !== name && unread.some(({ side }) => side === name) && <UnreadDot />}
    </>
  )
  return (
    <>
      <ChatTitle
        title={`🏬 Chat: "${store?.name || 'Tienda'}"`}
        subtitle={!isStaff && 'Clientes'}
        action={
          isStaff && (
            <SegmentedChoice
              label="Conversaciones"
              isLabelHidden
              value={view}
              onChange={setView}
              options={[
                { value: 'staff', label: viewLabel('staff', 'Clientes') },
                { value: 'customer', label: viewLabel('customer', 'Staff') },
              ]}
            />
          )
        }
      />
      {content()}
      {user && <SignInOnTheSpot />}
    </>
  )
}
