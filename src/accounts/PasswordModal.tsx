/*
 * Shows one dialog that either sets a first password or leads through a change of the password,
 * depending on whether the account has one yet. The answer of a query picks the branch, and
 * `progress` picks the step within a change, where each step carries only the data it needs. Steps
 * advance through `go`, which also keeps or clears the note of the sent code, so that a dialog
 * closed halfway can resume at the code.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useAuth } from '@/core/session/session'
import { Dialog } from '@/ui/overlays/Dialog'
import { PageSpinner } from '@/ui/Spinner'
import { ChangeIsDue } from './password/ChangeIsDue'
import { ChannelStep } from './password/ChannelStep'
import { keepSentCode, readSentCode, type SentCode } from './password/codeRequest'
import { CodeStep } from './password/CodeStep'
import { PasswordForm } from './password/PasswordForm'
import { accountQueries } from './queries'

export interface PasswordModalProps {
  isOpen: boolean
  onClose: () => void
  /** Called in place of `onClose` after a first password was set. */
  onFirstPasswordSet?: () => void
}

/** The steps of a change: choose a channel, enter the code, enter the password. */
type Progress =
  | { step: 'channel' }
  | { step: 'otp'; sent: SentCode }
  | { step: 'password'; code: string }

/**
 * Resumes at the code step while a sent code is still noted, and otherwise starts with the choice
 * of a channel.
 */
const begin = (): Progress => {
  const sent = readSentCode()
  return sent ? { step: 'otp', sent } : { step: 'channel' }
}
const TITLES = {
  channel: 'Verificar Identidad',
  otp: 'Ingresar Código',
  password: 'Cambiar Contraseña',
}

/** Sets an account's first password, or changes it with a one-time code. */
export function PasswordModal({ isOpen, onClose, onFirstPasswordSet }: PasswordModalProps) {
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const [progress, setProgress] = useState(begin)
  const question = accountQueries.hasPassword(user?.id)
  // Asked only while the dialog is open and a user is known. Until the answer is there,
  // `hasPassword` is undefined, which matches neither branch, so just the spinner shows.
  const { data: hasPassword } = useQuery({ ...question, enabled: isOpen && Boolean(user) })

  const go = (next: Progress) => {
    // The sent code stays noted until the password is changed: after a reload it can be typed again.
    if (next.step !== 'password') keepSentCode(next.step === 'otp' ? next.sent : null)
    setProgress(next)
  }
  const finish = () => {
    // Has to come before the reset in `forget`, which reads the note again: one left behind would
    // reopen the dialog at a code that was already used.
    keepSentCode(null)
    onClose()
  }
  const forget = () => {
    // React calls `begin` as an updater here, so the note is read afresh. Whoever closes at the
    // password step comes back to the code step as long as the note is kept.
    setProgress(begin)
    // Drops the old answer, because a first password may just have been set and the next opening
    // must then offer a change.
    void queryClient.resetQueries({ queryKey: question.queryKey })
  }

  const title =
    hasPassword === undefined
      ? 'Cargando...'
      : hasPassword
        ? TITLES[progress.step]
        : 'Establecer Contraseña'
  return (
    <Dialog isOpen={isOpen} title={title} onClose={onClose} onClosed={forget}>
      {hasPassword === undefined && <PageSpinner />}
      {hasPassword && user?.must_change_password && progress.step === 'channel' && (
        <div className="mb-4">
          <ChangeIsDue />
        </div>
      )}
      {hasPassword === false && (
        <PasswordForm onSaved={onFirstPasswordSet ?? onClose} onCancel={onClose} />
      )}
      {hasPassword && progress.step === 'channel' && (
        <ChannelStep onSent={(sent) => go({ step: 'otp', sent })} onCancel={onClose} />
      )}
      {hasPassword && progress.step === 'otp' && (
        <CodeStep
          sent={progress.sent}
          onSentAgain={(sent) => go({ step: 'otp', sent })}
          onVerified={(code) => go({ step: 'password', code })}
          onBack={() => go({ step: 'channel' })}
        />
      )}
      {hasPassword && progress.step === 'password' && (
        <PasswordForm code={progress.code} onSaved={finish} onCancel={onClose} />
      )}
    </Dialog>
  )
}
