import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import type { PasswordConfirmModalProps } from '@/accounts/PasswordConfirmModal'
import { accountQueries } from '@/accounts/queries'
import type { User } from '@/core/session/user'
import { toast } from '@/ui/overlays/toast'

export type PasswordGate = ReturnType<typeof usePasswordGate>

/** Keeps whoever merely holds the phone from changing the ways into the account. */
export function usePasswordGate(user: User) {
  const queryClient = useQueryClient()
  const [isProbing, setIsProbing] = useState(false)
  const [prompt, setPrompt] = useState({ isOpen: false, action: '' })
  const waiting = useRef<(isConfirmed: boolean) => void>(null)

  const hasPasswordProbe = () => {
    setIsProbing(true)
    return queryClient
      .fetchQuery({ ...accountQueries.hasPassword(user.id), networkMode: 'always' })
      .finally(() => setIsProbing(false))
  }
  const settle = (isConfirmed: boolean) => {
    waiting.current?.(isConfirmed)
    waiting.current = null
    setPrompt((shown) => ({ ...shown, isOpen: false }))
  }
  const ask = async (action: string) => {
    const hasPassword = await hasPasswordProbe()
    if (!waiting.current) return
    if (hasPassword) return setPrompt({ isOpen: true, action })
    toast.error(`Por seguridad, establece una contraseña antes de ${action}`, {
      duration: 5000,
      icon: '🔒',
    })
    settle(false)
  }

  return {
    isRunning: isProbing,
    hasPasswordProbe,
    /** Resolves to whether the password was confirmed for an action: "cambiar tu email". */
    pass: (action: string) =>
      new Promise<boolean>((resolve) => {
        waiting.current?.(false)
        waiting.current = resolve
        void ask(action)
      }),
    giveUp: () => settle(false),
    confirmation: {
      ...prompt,
      onSuccess: () => settle(true),
      onClose: () => settle(false),
    } satisfies PasswordConfirmModalProps,
  }
}
