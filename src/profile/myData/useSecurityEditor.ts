import { useState } from 'react'
import { isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import type { User } from '@/core/session/user'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import type { SecurityAnswerChange } from '../myDataRecords'
import { profileQueries } from '../queries'
import { demands, securityChangeOf, type SecurityDraft, securityProblem } from './rules'
import type { PasswordGate } from './usePasswordGate'

const FAILURE = 'Error al actualizar respuesta de seguridad'
/** After a lost answer nothing tells which answer is valid, and a wrong one locks its owner out. */
const MAY_HAVE_CHANGED = 'Puede que la nueva ya valga: guárdala otra vez'

export type SecurityEditor = ReturnType<typeof useSecurityEditor>

/** Changes the question and the answer that reset a forgotten password. */
export function useSecurityEditor(user: User, gate: PasswordGate, onSaved?: () => void) {
  /** Null while it isn't being edited. */
  const [draft, setDraft] = useState<SecurityDraft | null>(null)
  const edit = (fields: Partial<SecurityDraft>) => setDraft((now) => now && { ...now, ...fields })
  const startEditing = () =>
    setDraft({ question: user.security_question ?? '', answer: '', password: '' })

  const save = useWrite({
    send: (change: SecurityAnswerChange) =>
      http.post('/api/auth/update-security-answer', change, { __suppress403Toast: true }),
    refreshes: [profileQueries.stats(user.id).queryKey],
    refreshesUser: true,
    success: 'Respuesta de seguridad actualizada correctamente',
    failure: null,
    onSuccess: () => {
      setDraft(null)
      onSaved?.()
    },
    onFailure: (error) => {
      if (demands(error, 'requiresPasswordCreation')) {
        toast.error(
          'No tienes contraseña establecida. Primero configura una contraseña desde "Cambiar Contraseña" en tu perfil.',
        )
      } else showFailure(error, isOutcomeUnknown(error) ? MAY_HAVE_CHANGED : FAILURE)
    },
  })

  return {
    draft,
    edit,
    startEditing,
    isRunning: save.isRunning,
    open: async () => {
      const why = 'Primero establece una contraseña desde "Cambiar Contraseña" en tu perfil.'
      if (await gate.havePassword(why)) startEditing()
    },
    cancel: () => setDraft(null),
    save: (typed: SecurityDraft) => {
      const change = securityChangeOf(typed)
      const problem = securityProblem(change)
      if (problem) toast.error(problem)
      else void save.run(change)
    },
    /** Removes the typed password: with it, the next person at this phone could set another answer. */
    forgetPassword: () => edit({ password: '' }),
  }
}
