/** What the back end knows about a user name, an e-mail or a phone number. */
export interface IdentifierCheck {
  exists: boolean
  hasPassword?: boolean
  hasGoogle?: boolean
  suggestedMethod?: string
  /** The identifier as a phone number in normal form; null if it isn't one. */
  phoneFormat?: string | null
}
