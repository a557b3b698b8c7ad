import { MessageSquareText } from 'lucide-react'
import { useRef, useState } from 'react'
import { http } from '@/core/net/http'
import { forgetInvite, readInvite, readReferral } from '@/core/session/referral'
import { useAuth } from '@/core/session/session'
import type { UserRecord } from '@/core/session/user'
import { useWrite } from '@/core/writes/useWrite'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { CodeField } from '@/ui/fields/CodeField'
import { toast } from '@/ui/overlays/toast'
import { useTimeout } from '@/ui/useTimeout'
import { tellUnsent } from '../oneTimeCode'

/** Each new code cancels the one before, so impatient taps must not send several. */
const PAUSE_AFTER_SENDING_MS = 4000

interface PhoneWayProps {
  phone: string
  isNew?: boolean
  wasSent?: boolean
  onSent?: () => void
  code: string
  onCode: (code: string) => void
  onSignedIn?: () => void
  /** Called when the phone's account can only sign in by Google. */
  onGoogleNeeded: () => void
}

type PhoneAnswer = { token?: string; user?: UserRecord; requiresGoogleLink?: boolean }

/** Signs in with a code that is sent by SMS. */
export function PhoneWay({
  phone,
  isNew,
  wasSent = false,
  onSent,
  code,
  onCode,
  onSignedIn,
  onGoogleNeeded,
}: PhoneWayProps) {
  const { persistSession } = useAuth()
  const form = useRef<HTMLFormElement>(null)
  const [isSent, setIsSent] = useState(wasSent)
  const [isPausing, setIsPausing] = useState(false)
  useTimeout(isPausing ? PAUSE_AFTER_SENDING_MS : null, () => setIsPausing(false))

  const focusCode = () => form.current?.querySelector('input')?.focus()
  const noteSent = () => {
    setIsSent(true)
    onSent?.()
    setIsPausing(true)
    focusCode()
  }
  const request = useWrite({
    send: () => http.post('/api/auth/otp/phone/request', { phone }),
    refreshes: { nothingBecause: 'no read shows a code' },
    success: 'Código OTP enviado por SMS',
    failure: null,
    onSuccess: noteSent,
    // The code may be on its way, and a new one cancels it: so its field is shown.
    onFailure: (error) => tellUnsent(error, 'Error al enviar OTP') && noteSent(),
  })
  const verification = useWrite({
    send: () =>
      http.post<PhoneAnswer>('/api/auth/otp/phone/verify-login', {
        phone,
        code,
        // A new number creates an account, which needs to know who invited it.
        ref: readReferral() ?? undefined,
        ruvoToken: readInvite(),
      }),
    refreshes: { nothingBecause: 'a sign-in reads everything anew' },
    failure: { refused: 'Código inválido o expirado', otherwise: 'No se pudo verificar el código' },
    onSuccess: ({ token, user, requiresGoogleLink }) => {
      if (token && user) {
        if (isNew) forgetInvite()
        persistSession(token, user)
        onSignedIn?.()
      } else if (requiresGoogleLink) {
        toast.success('Teléfono verificado. Ahora vincula tu cuenta de Google.')
        onGoogleNeeded()
      }
    },
  })
  const verifyPhoneOtp = () => {
    if (code.length === 6) void verification.run()
    else toast.error('Ingresa el código de 6 dígitos')
  }

  return (
    <form
      ref={form}
      className="grid gap-3"
      onSubmit={(event) => {
        event.preventDefault()
        verifyPhoneOtp()
      }}
    >
      <p className="text-soft">
        {isNew
          ? 'Este número es nuevo. Verifica para registrarte.'
          : 'O usa un código de seguridad enviado a tu teléfono.'}
      </p>
      {/* A user with a new phone number gets a second, empty account here, and that keeps the number. */}
      {isNew && (
        <Notice title="¿Ya tenías cuenta con otro número?">
          Entra con tu usuario o correo, y cambia el número en «Mis Datos».
        </Notice>
      )}
      <Button
        isWide
        look="quiet"
        icon={<MessageSquareText />}
        isBusy={request.isRunning}
        onClick={() => (isPausing ? focusCode() : void request.run())}
      >
        {request.isRunning ? 'Enviando...' : 'Recibir código por SMS'}
      </Button>
      <CodeField
        label="Código de 6 dígitos"
        isLabelHidden
        placeholder="Código de 6 dígitos"
        isOneTimeCode
        hint={isSent && `Enviamos un código a ${phone}. Puede tardar un minuto en llegar.`}
        value={code}
        onChange={onCode}
      />
      {/* Not a submit button: if that is disabled, Enter can't say what is missing. */}
      <Button
        isWide
        disabled={code.length < 6}
        isBusy={verification.isRunning}
        onClick={verifyPhoneOtp}
      >
        Confirmar Código
      </Button>
    </form>
  )
}
