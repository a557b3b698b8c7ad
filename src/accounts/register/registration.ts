import { paths, withQuery } from '@/core/links/paths'

export interface RegistrationTexts {
  username: string
  email: string
  password: string
}
export type RegistrationField = keyof RegistrationTexts
export const REGISTRATION_FIELDS: RegistrationField[] = ['username', 'email', 'password']

/** What is wrong with one field. The back end checks all of them again. */
export function validateRegisterField(field: RegistrationField, text: string): string | undefined {
  if (field === 'email') {
    return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text) ? undefined : 'Email inválido'
  }
  if (field === 'password') return text.length < 6 ? 'Mínimo 6 caracteres' : undefined
  if (text.length < 3) return 'Mínimo 3 caracteres'
  if (text.length > 20) return 'Máximo 20 caracteres'
  return /^[a-zA-Z0-9_]+$/.test(text) ? undefined : 'Solo letras, números y guiones bajos'
}

/**
 * The link to the login. It keeps who invited the visitor, where they want to go, and whether
 * they are adding an account.
 */
export function loginLink(ref: string | null, next: string | undefined, isFurther = false): string {
  const query = new URLSearchParams()
  if (ref) query.set('ref', ref)
  if (next) query.set('next', next)
  if (isFurther) query.set('switch_account', '1')
  return withQuery(paths.login(), query)
}
