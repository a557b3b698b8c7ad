/*
 * Holds the steps of linking a phone: `request` has a code sent to the typed number, and `verify`
 * posts that number with the code. `codeSentAt` drives it all: while it is set, a code is awaited
 * and the number is locked. The number and that time are handed to `begunPhone` whenever they
 * change, and the first render starts from what it holds.
 */
import { useEffect, useState } from 'react'
import { tellUnsent } from '@/accounts/oneTimeCode'
import { http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import type { User } from '@/core/session/user'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { begunPhone } from './begun'
import { normalPhone } from './rules'
import type { Opening } from './useOpening'
import type { PasswordGate } from './usePasswordGate'

export type PhoneCheck = ReturnType<typeof usePhoneCheck>

/** Links a mobile number with a code that is sent to it by SMS. */
export function usePhoneCheck(user: User, { isOpen }: Opening, gate: PasswordGate) {
  const { refreshUser } = useAuth()
  const [begun] = useState(begunPhone.read)
  // Null means nothing was typed, so the user's own phone shows. An emptied field is '' and stays
  // empty, since `??` only replaces null and undefined.
  const [typed, setTyped] = useState(begun?.form ?? null)
  const [codeSentAt, setCodeSentAt] = useState(begun?.codeSentAt ?? null)
  const [code, setCode] = useState('')
  // Undefined until a number is linked in this session of the hook.
  const [replaced, setReplaced] = useState<string | null>()
  const number = typed ?? user.phone ?? ''
  const phone = normalPhone(number)
  const isRequested = codeSentAt !== null
  useEffect(
    () => begunPhone.keep(codeSentAt === null ? null : { form: number, codeSentAt, isOpen }),
    [number, codeSentAt, isOpen],
  )

  const cancel = () => {
    setCodeSentAt(null)
    setCode('')
  }
  const request = useWrite({
    send: () => http.post('/api/auth/otp/phone/request', { phone }, { hasOwnRateLimit: true }),
    refreshes: { nothingBecause: 'no read shows a code' },
    success: 'Código OTP enviado por SMS',
    failure: null,
    onSuccess: () => setCodeSentAt(Date.now()),
    onFailure: (error) => {
      // The request failed, but when `tellUnsent` returns true the code still counts as sent, so
      // the user can enter it.
      if (tellUnsent(error, 'Error al enviar SMS')) setCodeSentAt(Date.now())
    },
  })
  // `send` ignores the former phone, but it must be passed in: by the time `onSuccess` runs,
  // `user.phone` may already be the new number.
  const verification = useWrite({
    send: (_before: User['phone']) =>
      orFoundInPlace(
        http.post('/api/auth/otp/phone/verify', { phone, code }),
        async () => (await refreshUser())?.phone === phone,
      ),
    refreshes: { nothingBecause: 'only the user holds the number' },
    refreshesUser: true,
    success: 'Teléfono verificado y vinculado',
    failure: { refused: 'Código inválido', otherwise: 'No se pudo verificar el código' },
    onSuccess: (_, before) => {
      cancel()
      // Takes the normalised spelling. With "04125550123" left in the field and "+584125550123"
      // stored, `isNew` would stay true for a number that was just linked.
      setTyped(phone)
      setReplaced(before)
    },
  })
  /** The number can't change while its code is awaited. */
  const isLocked = isRequested || request.isRunning

  return {
    number,
    setNumber: setTyped,
    isNew: number !== '' && number !== user.phone,
    isRequested,
    isLocked,
    code,
    setCode,
    cancel,
    /** The number that the user had before. */
    replaced,
    isRunning: request.isRunning || verification.isRunning,
    // The local checks come first, so nobody is asked for a password in vain. A number typed as
    // "4125550123" gets no prefix from `normalPhone` and stops at the second check.
    request: async () => {
      if (!user.email) toast.error('Primero debes registrar un correo electrónico')
      else if (!phone.startsWith('+58')) toast.error('Formato inválido. Usa 0412... o +58412...')
      // The password is needed: a code that is sent to that number can sign in from then on.
      else if (await gate.passAny('vincular este teléfono')) await request.run()
    },
    verify: () => void verification.run(user.phone),
    /** Called when the dialog closes. A number whose code is awaited is kept. */
    forget: () => {
      // Back to null, so the next opening shows the stored phone.
      if (!isLocked) setTyped(null)
    },
  }
}
