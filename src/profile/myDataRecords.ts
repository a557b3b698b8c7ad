/** The texts of a profile that its owner can edit. All four are saved together. */
export interface ProfileForm {
  display_name: string
  nickname: string
  email: string
  bio: string
}

export interface NicknameCheck {
  available: boolean
  /** Why it isn't available. */
  reason?: string
}

export interface SecurityAnswerChange {
  new_security_answer: string
  current_password: string
  /** Absent to keep the stored question. */
  new_security_question?: string
}

export interface TelegramLinkTicket {
  linkToken: string
  /** Opens the bot and gives it the token. */
  telegramUrl: string
}
