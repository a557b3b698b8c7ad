import { useState } from 'react'

/** The dialogs that the frame can show over any screen. */
export type HostedDialog =
  | 'push'
  | 'history'
  | 'send'
  | 'buy'
  | 'receive'
  | 'withdraw'
  | 'experience'
  | 'buy_experience'
  | 'qr_pay'
  | 'green_menu'
  | 'ride'
  | 'cart'
  | 'accounts'

export interface HostedDialogs {
  isOpen: (name: HostedDialog) => boolean
  open: (name: HostedDialog) => void
  close: (name: HostedDialog) => void
  /** Goes from one dialog to another, as a way back or onwards does. */
  replace: (name: HostedDialog, next: HostedDialog) => void
}

/** Open dialogs lie on a pile: the last one shows, and closing it brings back the one below. */
export function useHostedDialogs(): HostedDialogs {
  const [pile, setPile] = useState<HostedDialog[]>([])
  const without = (open: HostedDialog[], ...names: HostedDialog[]) =>
    open.filter((name) => !names.includes(name))
  return {
    isOpen: (name) => pile.at(-1) === name,
    open: (name) => setPile((open) => [...without(open, name), name]),
    close: (name) => setPile((open) => without(open, name)),
    replace: (name, next) => setPile((open) => [...without(open, name, next), next]),
  }
}
