/** The texts of a profile that its owner edits; a save sends all four. */
export interface ProfileForm {
  display_name: string
  nickname: string
  email: string
  bio: string
}

export interface NicknameCheck {
  available: boolean
  /** Why not. */
  reason?: string
}

export interface SecurityAnswerChange {
  new_security_answer: string
  current_password: string
  /** Left out, the stored question stays. */
  new_security_question?: string
}

export interface TelegramLinkTicket {
  linkToken: string
  /** Opens the bot and hands it the token. */
  telegramUrl: string
}
