import { useState } from 'react'
import { apiPath, http } from '@/core/http'
import { useAuth } from '@/core/session'
import type { User } from '@/core/user'
import { useWrite } from '@/core/useWrite'

export const DELETION_WORD = 'ELIMINAR'

export type Deletion = ReturnType<typeof useDeletion>

export function useDeletion(user: User, onDeleted: () => void) {
  const { leaveDeletedAccount } = useAuth()
  const [text, setText] = useState('')
  const deletion = useWrite({
    send: () =>
      http.delete(apiPath`/api/profile/${user.id}/delete-account`, { confirmation: DELETION_WORD }),
    refreshes: { nothingBecause: 'the page loads anew' },
    success: 'Tu cuenta fue eliminada correctamente',
    failure: 'No se pudo eliminar la cuenta',
    onSuccess: () => {
      onDeleted()
      leaveDeletedAccount()
    },
  })
  return {
    text,
    setText,
    isConfirmed: text.trim().toUpperCase() === DELETION_WORD,
    isRunning: deletion.isRunning,
    run: () => {
      const agrees = window.confirm(
        'Esta acción desactivará tu cuenta, cerrará tu sesión y anonimizará tus datos de acceso. ¿Deseas continuar?',
      )
      if (agrees) void deletion.run()
    },
  }
}
