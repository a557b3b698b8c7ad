/*
 * Turns the back end's refusal of a registration into texts that can stand beside the form's
 * fields. The status and the wording pick rows from a table, and the picked rows become one object
 * keyed by field, which is empty when no row fits.
 */
import type { BackendError } from '@/core/net/failures'

/**
 * A row fits when its status is equal and all its parts occur; parts must be lower case, as the
 * searched text is lowercased.
 */
const REGISTRATION_ERRORS: [status: number, parts: string[], field: string, text: string][] = [
  [400, ['formato de email inválido'], 'email', 'Email inválido'],
  [400, ['email inválido'], 'email', 'Email inválido'],
  [400, ['contraseña debe tener al menos 6'], 'password', 'Mínimo 6 caracteres'],
  [
    400,
    ['usuario debe tener entre 3 y 20'],
    'username',
    'El usuario debe tener entre 3 y 20 caracteres',
  ],
  [400, ['solo puede contener letras'], 'username', 'Solo letras, números y guiones bajos'],
  [
    400,
    ['todos los campos son requeridos'],
    'form',
    'Por favor completa todos los campos requeridos',
  ],
  [409, ['correo', 'ya está registrado'], 'email', 'Este correo ya está registrado'],
  [409, ['usuario', 'ya está registrado'], 'username', 'Este usuario ya está registrado'],
]

/** The text of a refused registration, under the name of the field that it concerns. */
export function registrationFieldErrors(
  status: number | undefined,
  body: BackendError | undefined,
  message: string,
): Record<string, string> {
  const text = (body?.error?.trim() || message).toLowerCase()
  return Object.fromEntries(
    REGISTRATION_ERRORS.filter(
      ([known, parts]) => known === status && parts.every((part) => text.includes(part)),
    ).map(([, , field, shown]) => [field, shown]),
  )
}
