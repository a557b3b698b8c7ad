import type { WireId } from '@/core/wire'
import type { CardProduct } from './productCard'

/** One line of a chat over the socket. */
export interface ChatMessageRecord {
  id?: WireId
  /** Used when `id` is absent. */
  message_id?: WireId
  /** The author, in one of these two; absent in the anonymous chat. */
  userId?: WireId
  user_id?: WireId
  username?: string
  message: string
  timestamp?: string
  /** Used when `timestamp` is absent. */
  created_at?: string
  /** The ride that the line belongs to. */
  requestId?: WireId
  isBot?: boolean
  isError?: boolean
}

/** A customer's conversation with a store. */
export interface StoreConversation {
  id: WireId
  store_id: WireId
  type: 'customer'
  status: 'open' | 'closed' | 'archived'
  customer_name?: string | null
  customer_username?: string | null
  customer_ci?: string | null
  priority?: string | null
  created_at?: string | null
  label?: string | null
  last_message_preview?: string | null
  last_message_at?: string | null
  /** Has `assigned_staff_name` once a member of the staff has accepted it. */
  metadata?: { assigned_staff_name?: string } | null
}

export interface StoreConversationMessage {
  id: WireId
  conversation_id: WireId
  /** Empty for a product card. */
  message: string
  author_type: 'customer' | 'staff'
  author_user_id?: WireId
  created_at: string
  staff_name?: string | null
  staff_username?: string | null
  customer_name?: string | null
  customer_username?: string | null
  metadata?: { type: 'product_card'; product: CardProduct } | string | null
}

/** The answer to "/SKU <term>" in a conversation. */
export interface ProductSearch {
  command: 'sku'
  results: CardProduct[]
  searchTerm: string
  error?: string
}

/** The messages of one conversation, oldest first. */
export interface Thread {
  /** Absent if the customer has never written to the store. */
  conversation?: Pick<StoreConversation, 'id'> | null
  messages: StoreConversationMessage[]
}

/** What is sent to a conversation. Only staff send products. */
export type MessageBody =
  | { message: string; type?: undefined }
  | { message: ''; type: 'product_card'; product: CardProduct }

export interface SentMessage {
  command?: undefined
  message?: StoreConversationMessage
  conversation?: StoreConversation
}

/** A message of the staff, as the live event has it. */
export interface StoreAnswer extends StoreConversationMessage {
  store_id: WireId
  conversation?: StoreConversation
}

/** The live events of store conversations. */
export interface StoreConversationEvents {
  'store:conversation:customer-message': {
    store_id: WireId
    conversation_id: WireId
    conversation?: StoreConversation
    message?: StoreConversationMessage
  }
  'store:conversation:staff-message': StoreAnswer
  'store:conversation:accepted': { store_id: WireId; conversation: StoreConversation }
  'store:conversation:status-updated': {
    store_id: WireId
    conversation_id: WireId
    status: StoreConversation['status']
    conversation?: StoreConversation
  }
}
