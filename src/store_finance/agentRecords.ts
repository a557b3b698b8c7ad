export interface BexoAgentStatus {
  /** "open" while the agent is linked to the store's WhatsApp. */
  waState?: string
  /** Digits, without "+". */
  waPhoneNumber?: string | null
}

/** A document of the agent's knowledge base. */
export interface BexoWikiFile {
  filename: string
  title: string
  source: string
  lastUpdated: string
  enabled: boolean
}

export interface BexoChatSummary {
  /** The customer's WhatsApp number, without "+". */
  id: string
  metadata?: { lastMessageExcerpt?: string } | null
}

export interface BexoChatMessage {
  /** "user" is the customer; anything else the agent. */
  role: string
  content: string
}
