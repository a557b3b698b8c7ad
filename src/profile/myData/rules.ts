import { HttpFailure } from '@/core/net/failures'
import type { User } from '@/core/session/user'
import type { ProfileForm, SecurityAnswerChange } from '../myDataRecords'

export const profileFormOf = (user: User): ProfileForm => ({
  display_name: user.display_name ?? '',
  nickname: user.nickname ?? '',
  email: user.email ?? '',
  bio: user.bio ?? '',
})

/** Whether two profiles are the same to the back end, which removes outer blanks and an email's capitals. */
export const isSameProfile = (one: ProfileForm, other: ProfileForm): boolean =>
  one.email.trim().toLowerCase() === other.email.trim().toLowerCase() &&
  (['display_name', 'nickname', 'bio'] as const).every(
    (field) => one[field].trim() === other[field].trim(),
  )

/**
 * Turns "0412…" into "+58412…". Other numbers only lose outer blanks, and the invisible marks
 * that contacts and chats copy along.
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

/** Why a change can't be sent; null if it can. */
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

/** Whether a refusal asks for this proof. */
export const demands = (error: unknown, proof: 'requiresOtp' | 'requiresPasswordCreation') =>
  error instanceof HttpFailure && Boolean(error.body?.[proof])
