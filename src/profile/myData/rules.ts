import { HttpFailure } from '@/core/net/failures'
import type { User } from '@/core/session/user'
import type { ProfileForm, SecurityAnswerChange } from '../myDataRecords'

export const profileFormOf = (user: User): ProfileForm => ({
  display_name: user.display_name ?? '',
  nickname: user.nickname ?? '',
  email: user.email ?? '',
  bio: user.bio ?? '',
})

/** But for what the back end tidies: outer blanks, and an address's capitals. */
export const isSameProfile = (one: ProfileForm, other: ProfileForm): boolean =>
  one.email.trim().toLowerCase() === other.email.trim().toLowerCase() &&
  (['display_name', 'nickname', 'bio'] as const).every(
    (field) => one[field].trim() === other[field].trim(),
  )

/**
 * "0412…" as "+58412…"; whatever else was typed only loses its outer blanks, and the unseen marks
 * between which contacts and chats copy a number.
 */
export const normalPhone = (text: string): string =>
  text
    .replace(/\p{Cf}/gu, '')
    .trim()
    .replace(/^0/, '+58')

export interface SecurityDraft {
  question: string
  answer: string
  password: string
}

export const securityChangeOf = (draft: SecurityDraft): SecurityAnswerChange => ({
  new_security_answer: draft.answer.trim(),
  current_password: draft.password,
  new_security_question: draft.question.trim() || undefined,
})

/** What keeps a change from being sent; null when nothing does. */
export function securityProblem(change: SecurityAnswerChange): string | null {
  const question = change.new_security_question
  if (change.new_security_answer.length < 3) return 'La respuesta debe tener al menos 3 caracteres'
  if (question && question.length < 5) {
    return 'La pregunta de seguridad debe tener al menos 5 caracteres'
  }
  if (question && question.length > 255) {
    return 'La pregunta de seguridad es demasiado larga (máximo 255 caracteres)'
  }
  return change.current_password ? null : 'Debes ingresar tu contraseña actual'
}

export const isTelegramId = (text: string): boolean =>
  text.trim() !== '' && Number.isFinite(Number(text))

/** Whether a refusal names this as the proof that is missing. */
export const demands = (error: unknown, proof: 'requiresOtp' | 'requiresPasswordCreation') =>
  error instanceof HttpFailure && Boolean(error.body?.[proof])
