export interface PasswordTexts {
  current_password: string
  new_password: string
  new_password_confirm: string
}

export type PasswordErrors = Partial<Record<keyof PasswordTexts, string>>

/** What is wrong with a new password, each message under its field; the last one said counts. */
export function passwordErrors(texts: PasswordTexts): PasswordErrors {
  const { current_password, new_password, new_password_confirm } = texts
  const errors: PasswordErrors = {}
  if (new_password.length < 6) errors.new_password = 'Mínimo 6 caracteres'
  if (!new_password_confirm) errors.new_password_confirm = 'Confirma la contraseña'
  if (new_password_confirm !== new_password) {
    errors.new_password_confirm = 'Las contraseñas no coinciden'
  }
  // Left empty by whoever forgot it: the code has proved who they are.
  if (current_password && current_password === new_password) {
    errors.new_password = 'Debe ser diferente a la actual'
  }
  return errors
}
