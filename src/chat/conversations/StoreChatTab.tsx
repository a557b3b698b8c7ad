/*
 * Decides what a store's chat tab shows: a waiting or error state, a sign-in prompt, a neighbour's
 * contact data, the staff inbox or the user's own conversation. The store is read by its slug
 * first, and its id then feeds the staff check. The chosen side belongs to the parent; `view` is
 * what results once the staff check has its say. `content` picks the body from these, while the
 * title above it stays in every state.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { Suspense } from 'react'
import { SignInLink } from '@/accounts/SignInLink'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { getBackendErrorMessage } from '@/core/net/failures'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { storeBrandingQuery } from '@/store/storeBranding'
import { isGarageSale } from '@/store/storeTraits'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { PageSpinner } from '@/ui/Spinner'
import { chatQueries } from '../queries'
import { type Side, useUnread } from '../unread/unread'
import { UnreadDot } from '../unread/UnreadDot'
import { ChatTitle } from '../window/SocketChat'
import { CustomerConversation } from './CustomerConversation'
import { NeighbourContact } from './NeighbourContact'

/**
 * Loaded when the staff view first renders, so customers don't download the inbox. The `Suspense`
 * around it shows a spinner until then.
 */
const StoreStaffInbox = lazyPart(() => import('../StoreStaffInbox').then((m) => m.StoreStaffInbox))

const CHECKING_STAFF = 'Cargando información de staff…'

/** The user's own conversation with a store. Its staff can switch to those of its customers. */
export function StoreChatTab({
  storeSlug,
  side,
  onSide,
}: {
  storeSlug: string
  /** The conversations that the store's staff have chosen to see. */
  side: Side
  onSide: (side: Side) => void
}) {
  const { user, isAdmin } = useAuth()
  const branding = useQuery(storeBrandingQuery(storeSlug))
  const store = branding.data
  // On a move to another store the previous answer stands in until the new one arrives. The switch
  // in the title therefore doesn't vanish and return for someone who is staff in both.
  const staffCheck = useQuery({
    ...chatQueries.isStaff(store?.id, user?.id),
    placeholderData: keepPreviousData,
  })
  // A failed check without earlier data leaves `data` undefined, which counts as not being staff:
  // the user gets the customer's view, with the error below it.
  const isStaff = user !== null && staffCheck.data === true
  const unread = useUnread().filter(({ storeId }) => sameId(storeId, store?.id))
  // Until it is known whether the user is staff, the chosen side counts: customers' messages
  // call only staff.
  const view = isStaff || staffCheck.isPending ? side : 'customer'

  // The order matters. Later branches rely on the earlier ones for a loaded store and a signed-in
  // user.
  const content = () => {
    if (branding.isPending) {
      return <EmptyState title="Cargando tienda...">Espera un momento.</EmptyState>
    }
    // Here the true answer still belongs to the previous store, so it must not open this store's
    // inbox. Someone going from store A, where they are staff, to store B waits at this point
    // until B has answered.
    if (isStaff && staffCheck.isPlaceholderData) {
      return <EmptyState title={CHECKING_STAFF} />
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
    // The store's own slug is checked, because a shared link may have its id instead.
    if (isGarageSale({ slug: store.slug ?? storeSlug }))
      return <NeighbourContact slug={storeSlug} />
    if (view === 'staff') {
      // Reached while the first check is pending and the parent's side is `staff`. If the answer
      // is no, `view` becomes `customer` and the user's own conversation appears.
      if (!isStaff) return <EmptyState title={CHECKING_STAFF} />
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
    // The key gives each store a fresh component, so the number of lines shown for one store isn't
    // carried over to the next.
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

  // The dot marks the side that isn't on display. With `view` at `customer` and an unread customer
  // message, it appears beside "Clientes". The texts name the people one talks with, so the side
  // `staff` reads "Clientes" and the side `customer` reads "Staff".
  const viewLabel = (name: Side, text: string) => (
    <>
      {text}
      {view !== name && unread.some((talk) => talk.side === name) && <UnreadDot />}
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
              onChange={onSide}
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
