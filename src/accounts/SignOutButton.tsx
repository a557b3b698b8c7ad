/*
 * Signs the user out, after a dialog if other accounts are still open on this device, or after a
 * plain confirmation if there are none and a `question` was given. `signOut` decides which of them
 * applies, and each path that goes through ends in `leave`. The dialog's code is loaded as a
 * separate part.
 */
import { useState } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { type SavedAccount, useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { Button, type ButtonProps } from '@/ui/Button'

const OpenAccountsModal = lazyPart(() =>
  import('./leaving/OpenAccountsModal').then((m) => m.OpenAccountsModal),
)

/**
 * Signs out. Other accounts that stay open for the next person at this device are named first.
 * Without any, only the `question` is asked.
 */
export function SignOutButton({
  question,
  ...button
}: Pick<ButtonProps, 'look' | 'icon' | 'children'> & { question?: string }) {
  const { user, logout, refreshSavedAccounts } = useAuth()
  const [others, setOthers] = useState<SavedAccount[]>([])
  const [isAsked, setIsAsked] = useState(false)
  const [isLeaving, setIsLeaving] = useState(false)

  const leave = (closing?: SavedAccount[]) => {
    setIsLeaving(true)
    void logout(closing)
  }
  const stay = () => setIsAsked(false)
  const signOut = () => {
    // Only accounts with a token open without a password. With account 5 signed in, 8 holding a
    // token and 9 holding none, just 8 is left and the dialog opens.
    const open = refreshSavedAccounts().filter(({ id, token }) => token && !sameId(id, user?.id))
    setOthers(open)
    if (open.length > 0) setIsAsked(true)
    else if (!question || window.confirm(question)) leave()
  }
  return (
    <>
      <Button {...button} isBusy={isLeaving} onClick={signOut} />
      <MountOnOpen isOpen={isAsked} onClose={stay}>
        <OpenAccountsModal isOpen={isAsked} onClose={stay} {...{ others, isLeaving, leave }} />
      </MountOnOpen>
    </>
  )
}
