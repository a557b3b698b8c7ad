import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query'
import { Suspense, useState } from 'react'
import { getBackendErrorMessage } from '@/core/failures'
import { lazyPart } from '@/core/lazyPart'
import { useAuth } from '@/core/session'
import { useSocketEvent } from '@/core/socket'
import { sameId } from '@/core/wire'
import { EmptyState } from '@/ui/EmptyState'
import { SegmentedChoice } from '@/ui/SegmentedChoice'
import { PageSpinner } from '@/ui/Spinner'
import { frameQueries } from '@/shell/queries'
import { CustomerConversation } from './CustomerConversation'
import { addToThread, chatQueries } from '../queries'
import { ChatTitle } from '../window/SocketChat'
import { useStoreEvent } from './useStoreEvent'

const StoreStaffInbox = lazyPart(() => import('../StoreStaffInbox').then((m) => m.StoreStaffInbox))

type View = 'staff' | 'customer'
const NO_MARKS = { staff: false, customer: false }

/** The user's own conversation with a store; its staff can switch to the customers' ones. */
export function StoreChatTab({
  storeSlug,
  onNewCustomerMessage,
  onNewStaffMessage,
}: {
  storeSlug: string
  /** The store answered the user. */
  onNewCustomerMessage?: () => void
  /** A customer wrote to the store that the user works for. */
  onNewStaffMessage?: () => void
}) {
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const { data: store, isPending: isStoreLoading } = useQuery(frameQueries.branding(storeSlug))
  const staffCheck = useQuery({
    ...chatQueries.isStaff(store?.id, user?.id),
    placeholderData: keepPreviousData,
  })
  const isStaff = user !== null && staffCheck.data === true
  const [chosenView, setView] = useState<View>('customer')
  const [marks, setMarks] = useState(NO_MARKS)
  const view = isStaff ? chosenView : 'customer'
  if (view !== chosenView) setView(view)

  const { queryKey } = chatQueries.ownThread(store?.id, user?.id)
  useStoreEvent(store?.id, 'store:conversation:staff-message', (answer) => {
    const own = queryClient.getQueryData(queryKey)?.conversation
    // Staff at work also hear the answers to other people, which are none to themselves.
    if (own ? !sameId(own.id, answer.conversation_id) : view === 'staff') return
    // The store itself speaks; who exactly wrote is read with the history.
    const line = { ...answer, staff_name: null, staff_username: null }
    addToThread(queryClient, queryKey, line, own ?? { id: answer.conversation_id })
    setMarks((held) => ({ ...held, customer: true }))
    onNewCustomerMessage?.()
  })
  useSocketEvent('connect', () => void queryClient.invalidateQueries({ queryKey }))

  const content = () => {
    if (isStoreLoading) {
      return <EmptyState title="Cargando tienda...">Espera un momento.</EmptyState>
    }
    if (isStaff && staffCheck.isPlaceholderData) {
      return <EmptyState title="Cargando información de staff…" />
    }
    if (!store?.id) {
      return (
        <EmptyState title="No se pudo cargar la tienda.">Intenta recargar la página.</EmptyState>
      )
    }
    if (!user) {
      return (
        <EmptyState title="Inicia sesión para chatear con esta tienda">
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
            onNewIncomingForStaff={() => {
              setMarks((held) => ({ ...held, staff: true }))
              onNewStaffMessage?.()
            }}
          />
        </Suspense>
      )
    }
    return (
      <CustomerConversation
        key={store.id}
        {...{ store, storeSlug, user }}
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

  const viewLabel = (name: View, text: string) => (
    <>
      {text}
      {marks[name] && view !== name && <Mark />}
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
              onChange={(next) => {
                setView(next)
                setMarks((held) => ({ ...held, [next]: false }))
              }}
              options={[
                { value: 'staff', label: viewLabel('staff', 'Clientes') },
                { value: 'customer', label: viewLabel('customer', 'Staff') },
              ]}
            />
          )
        }
      />
      {content()}
    </>
  )
}

const Mark = () => (
  <span className="size-2 rounded-full bg-bad">
    <span className="sr-only">(mensajes nuevos)</span>
  </span>
)
