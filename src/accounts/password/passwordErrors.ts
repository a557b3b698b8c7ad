export interface PasswordTexts {
  current_password: string
  new_password: string
  new_password_confirm: string
}

export type PasswordErrors = Partial<Record<keyof PasswordTexts, string>>

/** What is wrong with a new password, by field. Of several errors in a field the last one counts. */
export function passwordErrors(texts: PasswordTexts): PasswordErrors {
  const { current_password, new_password, new_password_confirm } = texts
  const errors: PasswordErrors = {}
  if (new_password.length < 6) errors.new_password = 'Mínimo 6 caracteres'
  if (!new_password_confirm) errors.new_password_confirm = 'Confirma la contraseña'
  if (new_password_confirm !== new_password) {
    errors.new_password_confirm = 'Las contraseñas no coinciden'
  }
  // Empty if it was forgotten: the code has already proved who the user is.
  if (current_password && current_password === new_password) {
    errors.new_password = 'Debe ser diferente a la actual'
  }
  return errors
}
