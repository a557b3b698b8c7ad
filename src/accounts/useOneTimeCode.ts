import { useRef, useState } from 'react'
import { HttpFailure } from '@/core/net/failures'
import { useAuth } from '@/core/session/session'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import {
  CHANNEL_NAMES,
  type OtpChannel,
  type OtpPurpose,
  requestCode,
  tellUnsent,
  verifyCode,
} from './oneTimeCode'

export const CODE_LENGTH = 6
export const NO_WAY_FOR_CODES = 'Configura un email o vincula Telegram para recibir códigos OTP'

export type OneTimeCode = ReturnType<typeof useOneTimeCode>

/**
 * The one-time code for a withdrawal or new payout data. `request` sends it to the user;
 * `verify` checks what was typed, and then runs what the code allows. `sentBefore` is when a
 * code was sent before a reload: that one is still awaited.
 */
export function useOneTimeCode(purpose: OtpPurpose, sentBefore: number | null = null) {
  const { user } = useAuth()
  const [sentAt, setSentAt] = useState(sentBefore)
  const [code, setCode] = useState('')
  const channel: OtpChannel = user?.tg_id ? 'telegram' : 'email'
  const isReachable = channel === 'telegram' || Boolean(user?.email)

  const checking = useRef<AbortController>(null)
  const cancel = () => {
    // The check is aborted, or it still allows what was cancelled. Its failure isn't shown.
    checking.current?.abort({ wasSaid: true })
    setSentAt(null)
    setCode('')
  }

  const request = useWrite({
    send: () => requestCode(channel, purpose),
    refreshes: { nothingBecause: 'no read shows a code' },
    success: `Código enviado por ${CHANNEL_NAMES[channel]}`,
    failure: null,
    onSuccess: () => setSentAt(Date.now()),
    onFailure: (error) => {
      if (error instanceof HttpFailure && error.status === 429) {
        toast.error('Demasiadas solicitudes. Intenta de nuevo en 1 hora.')
      } else if (tellUnsent(error, 'Error al solicitar código')) setSentAt(Date.now())
    },
  })

  const check = useWrite({
    send: (_unlocked: () => void) => {
      const { signal } = (checking.current = new AbortController())
      return verifyCode(code, purpose, { signal })
    },
    refreshes: { nothingBecause: 'it only checks' },
    failure: {
      refused: 'Código OTP inválido o expirado',
      otherwise: 'No se pudo verificar el código',
    },
    onSuccess: (_, unlocked) => unlocked(),
  })

  return {
    /** Where the code goes: "Telegram" or "Email". */
    channelName: CHANNEL_NAMES[channel],
    isReachable,
    sentAt,
    isRequested: sentAt !== null,
    isRunning: request.isRunning || check.isRunning,
    /** While this is true, `cancel` still stops what the code allows. */
    isChecking: check.isRunning,
    code,
    setCode,
    cancel,
    request: () => {
      if (isReachable) void request.run()
      else toast.error(NO_WAY_FOR_CODES)
    },
    verify: (unlocked: () => void) => {
      if (code.length < CODE_LENGTH) toast.error('Ingresa el código de 6 dígitos')
      else void check.run(unlocked)
    },
  }
}
