import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import type { PasswordConfirmModalProps } from '@/accounts/PasswordConfirmModal'
import type { PasswordModalProps } from '@/accounts/PasswordModal'
import { accountQueries } from '@/accounts/queries'
import type { User } from '@/core/session/user'
import { toast, type ToastOptions } from '@/ui/overlays/toast'

export type PasswordGate = ReturnType<typeof usePasswordGate>

/** Asks for the password before the ways into the account change: the phone may be in other hands. */
export function usePasswordGate(user: User) {
  const queryClient = useQueryClient()
  const [isProbing, setIsProbing] = useState(false)
  const [prompt, setPrompt] = useState({ isOpen: false, action: '' })
  /** What follows after a first password is set. */
  const [afterFirst, setAfterFirst] = useState<{ goOn: () => void } | null>(null)
  const waiting = useRef<(isConfirmed: boolean) => void>(null)

  const hasPasswordProbe = () => {
    setIsProbing(true)
    return queryClient
      .fetchQuery({ ...accountQueries.hasPassword(user.id), networkMode: 'always' })
      .finally(() => setIsProbing(false))
  }
  const settle = (isPassed: boolean) => {
    waiting.current?.(isPassed)
    waiting.current = null
    setPrompt((shown) => ({ ...shown, isOpen: false }))
    setAfterFirst(null)
  }
  const confirm = (action: string) => {
    setAfterFirst(null)
    setPrompt({ isOpen: true, action })
  }
  const begin = (goOn: (hasPassword: boolean) => void) =>
    new Promise<boolean>((resolve) => {
      waiting.current?.(false)
      waiting.current = resolve
      void hasPasswordProbe().then((answer) => waiting.current === resolve && goOn(answer))
    })
  /** For users who signed up by SMS or Telegram, and have no password yet. */
  const askForFirst = (why: string, goOn: () => void, options?: ToastOptions) => {
    toast.error(why, options)
    setAfterFirst({ goOn })
  }

  return {
    isRunning: isProbing,
    /** Resolves to whether there is a password, also if it was only just set. */
    havePassword: (why: string) =>
      begin((hasPassword) => (hasPassword ? settle(true) : askForFirst(why, () => settle(true)))),
    /** Resolves to whether the password was confirmed for an action, such as "cambiar tu email". */
    pass: (action: string) =>
      begin((hasPassword) => {
        if (hasPassword) return confirm(action)
        const why = `Por seguridad, establece una contraseña antes de ${action}`
        askForFirst(why, () => confirm(action), { duration: 5000, icon: '🔒' })
      }),
    /** The same, but users without a password go on: a thief could also set the first one. */
    passAny: (action: string) =>
      begin((hasPassword) => (hasPassword ? confirm(action) : settle(true))),
    giveUp: () => settle(false),
    confirmation: {
      ...prompt,
      onSuccess: () => settle(true),
      onClose: () => settle(false),
    } satisfies PasswordConfirmModalProps,
    firstPassword: {
      isOpen: afterFirst !== null,
      onFirstPasswordSet: () => afterFirst?.goOn(),
      onClose: () => settle(false),
    } satisfies PasswordModalProps,
  }
}
