/*
 * Lets staff choose a customer's conversation and answer it, with the list beside the conversation
 * or, on a narrow panel, in its place. `useOpenConversations` holds the conversations and the
 * selected one; the list, the customer field and the thread all work on that one state. The parts
 * report failures through a shared `setError`, and the text appears below both panes. The outer
 * component only adds a heading and a frame, unless it is embedded.
 */
import { PanelLeftOpen } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { sameId, type WireId } from '@/core/wire'
import { EmptyState } from '@/ui/EmptyState'
import { SelectField } from '@/ui/fields/SelectField'
import { IconButton } from '@/ui/IconButton'
import { atHand, Loaded, type Read } from '@/ui/lists/Loaded'
import { PageSpinner } from '@/ui/Spinner'
import { CloseConversation } from './conversations/CloseConversation'
import { ConversationList, LIST_FAILURE } from './conversations/ConversationList'
import { ConversationThread } from './conversations/ConversationThread'
import { useOpenConversations } from './conversations/useOpenConversations'
import { ChatError, MessageForm } from './messages/MessageForm'
import { MessageList } from './messages/MessageList'
import type { StoreConversation } from './records'

export interface StoreStaffInboxProps {
  storeId: string
  storeSlug: string
  storeLogo?: string | null
  storeName?: string | null
  /** Fills its parent's height, without a heading of its own. */
  embedded?: boolean
  /** The conversation to begin with; by default the newest. It is left only by choice. */
  initialSelectedConversationId?: WireId | null
  /** Called when the user opens another conversation. */
  onSelected?: (conversation: StoreConversation) => void
}

/** Where a store's staff answer its customers. */
export function StoreStaffInbox({ embedded = false, ...props }: StoreStaffInboxProps) {
  // The key mounts a new inbox for another store, so that an error or a hidden list of the former
  // store isn't carried over.
  if (embedded) return <Inbox key={props.storeId} {...props} />
  return (
    <section className="grid gap-3">
      <header>
        <h2 className="text-section">🏬 Chat de tienda (Staff)</h2>
        <p className="text-soft">
          Atiende conversaciones con clientes de {props.storeName || 'la tienda'}
        </p>
      </header>
      <div className="flex h-[min(40rem,80dvh)] overflow-hidden rounded-card border border-line bg-panel">
        <Inbox key={props.storeId} {...props} />
      </div>
    </section>
  )
}

function Inbox({
  storeId,
  storeSlug,
  storeLogo,
  initialSelectedConversationId,
  onSelected,
}: Omit<StoreStaffInboxProps, 'embedded' | 'storeName'>) {
  // Null and undefined both mean that no conversation was asked for.
  const inbox = useOpenConversations(storeId, initialSelectedConversationId ?? undefined)
  const { conversations, selected } = inbox
  const [error, setError] = useState<string | null>(null)
  const [panel, isNarrow] = useIsNarrow()
  // Undefined until the user opens or hides the list. From then on the choice counts, and a change
  // of width no longer opens or closes it.
  const [isListChosen, setIsListChosen] = useState<boolean>()
  // On a narrow panel the list comes first, unless a conversation was asked for.
  const isListOpen = isListChosen ?? !(isNarrow && initialSelectedConversationId)

  // Changes the selection and tells the caller. The customer field gives the id as text, hence
  // `sameId`. If the id isn't among the conversations of this render, `onSelected` isn't called.
  const select = (id: WireId) => {
    inbox.select(id)
    const chosen = conversations.find((one) => sameId(one.id, id))
    if (chosen) onSelected?.(chosen)
  }
  // For a choice in the list. On a narrow panel the conversation isn't rendered while the list is
  // open, so the list has to close; on a wide one both stay. The customer field uses `select`
  // alone, as it stands in the conversation's own pane.
  const open = (id: WireId) => {
    select(id)
    if (isNarrow) setIsListChosen(false)
  }

  // The panel's ref stands on the outermost element, which is there in every layout. On a narrow
  // panel an open list takes all the room; a wide one shows the conversation, too.
  return (
    <div ref={panel} className="flex min-h-0 min-w-0 flex-1 flex-col">
      <div className="flex min-h-0 flex-1">
        {isListOpen && (
          <ConversationList
            {...{ storeId, inbox, isNarrow, setError }}
            onOpen={open}
            onHide={() => setIsListChosen(false)}
          />
        )}
        {!(isListOpen && isNarrow) && (
          <div className="flex min-w-0 flex-1 flex-col">
            <div className="flex items-center gap-2 border-b border-line px-4 py-2">
              {!isListOpen && (
                <IconButton
                  isPlain
                  label="Abrir lateral"
                  icon={<PanelLeftOpen />}
                  onClick={() => setIsListChosen(true)}
                />
              )}
              <SelectField
                label="Cliente"
                isLabelHidden
                placeholder="Cliente…"
                className="flex-1"
                value={selected ? String(selected.id) : ''}
                onChange={(id) => id && select(id)}
                options={conversations.map(({ id, customer_name, label }) => ({
                  value: String(id),
                  label: customer_name || label || 'Cliente',
                }))}
              />
              {selected && (
                <CloseConversation key={selected.id} {...{ storeId, setError }} id={selected.id} />
              )}
            </div>
            {selected ? (
              <ConversationThread
                key={selected.id}
                {...{ storeId, storeSlug, storeLogo, setError }}
                conversation={selected}
                onConversation={inbox.merge}
              />
            ) : (
              <NothingSelected read={isListOpen ? atHand(null) : inbox.read} />
            )}
          </div>
        )}
      </div>
      <ChatError>{error}</ChatError>
    </div>
  )
}

/** `read` is that of the conversations, unless their list is beside and shows its state. */
const NothingSelected = ({ read }: { read: Read<unknown> }) => (
  <>
    <MessageList
      messages={[]}
      empty={
        <Loaded read={read} failure={LIST_FAILURE} skeleton={<PageSpinner />}>
          {() => (
            <EmptyState title="Selecciona una conversación de la lista">
              Aquí verás los mensajes del cliente y podrás responder como staff.
            </EmptyState>
          )}
        </Loaded>
      }
    />
    <MessageForm
      isDisabled
      placeholder="Selecciona una conversación para responder…"
      limit={1000}
      text=""
      onText={() => undefined}
      onSend={() => undefined}
    />
  </>
)

/** Whether the panel is too narrow for the list and a conversation side by side. */
function useIsNarrow() {
  // The caller must attach this ref in its first render: the effect below runs once per mount and
  // reads it without a check.
  const panel = useRef<HTMLDivElement>(null)
  // Counts as narrow until the first measurement, which the observer reports after `observe` even
  // if nothing is resized.
  const [isNarrow, setIsNarrow] = useState(true)
  useLayoutEffect(() => {
    // Measures the panel and not the window, as an embedded inbox may fill only a part of it. A
    // width of 639 is narrow, 640 is not. One element is observed, so there is an entry in each
    // report.
    const observer = new ResizeObserver(([entry]) => setIsNarrow(entry!.contentRect.width < 640))
    observer.observe(panel.current!)
    return () => observer.disconnect()
  }, [])
  return [panel, isNarrow] as const
}
