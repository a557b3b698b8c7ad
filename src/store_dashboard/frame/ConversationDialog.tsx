/*
 * Opens the staff inbox inside a dialog and keeps the dialog's title in step with the conversation
 * selected there. The payload picks the first conversation; after that the inbox reports each
 * selection through onSelected.
 */
import { useState } from 'react'
import { StoreStaffInbox } from '@/chat/StoreStaffInbox'
import type { DashboardDialogProps } from '@/store/dashboard'
import { Dialog } from '@/ui/overlays/Dialog'

/** The staff's chat, opened at one customer's conversation. */
export function ConversationDialog({
  dashboard: { store },
  payload: conversation,
  ...control
}: DashboardDialogProps<'conversation'>) {
  // Starts as the payload and then follows the inbox. The inbox itself keeps receiving the id from
  // the payload, as that prop sets just the initial selection.
  const [shown, setShown] = useState(conversation)
  return (
    <Dialog
      {...control}
      width="full"
      title={`Chat con ${shown.customer_name || 'Cliente'}`}
      note={shown.label || 'Conversación'}
    >
      <div className="flex h-[min(36rem,70dvh)] overflow-hidden rounded-card border border-line">
        <StoreStaffInbox
          embedded
          storeId={String(store.id)}
          storeSlug={store.slug}
          storeLogo={store.logo_url}
          storeName={store.name || 'la tienda'}
          initialSelectedConversationId={conversation.id}
          onSelected={setShown}
        />
      </div>
    </Dialog>
  )
}
