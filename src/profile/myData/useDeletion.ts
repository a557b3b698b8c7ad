import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatFires } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { HttpFailure, isTokenError } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import type { User } from '@/core/session/user'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { raffleQueries } from '@/raffles/queries'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'

export const DELETION_WORD = 'ELIMINAR'

export type Deletion = ReturnType<typeof useDeletion>

/** Asked directly, so that the refusal doesn't count as an expired session. */
const isShutOut = (userId: string) =>
  http.get(apiPath`/api/profile/${userId}/stats`, { isDirect: true }).then(
    () => false,
    (error) => error instanceof HttpFailure && isTokenError(error.body?.error),
  )

export function useDeletion(user: User, onDeleted: () => void) {
  const { leaveDeletedAccount } = useAuth()
  const [text, setText] = useState('')
  const { fires } = useBalance()
  const { data: stores = [], isError } = useQuery(staffMembershipsQuery(user.id))
  const raffles = useQuery(raffleQueries.mine)
  const loss = [
    fires > 0 && `Tienes ${formatFires(fires)}: retíralos o envíalos antes, o se pierden.`,
    ...stores.map(
      ({ role, store_name }) =>
        role === 'owner' && `Retira antes los Fuegos de ${store_name}, o nómbrale otro dueño.`,
    ),
    isError && 'Si tienes una tienda, retira antes sus Fuegos o nómbrale otro dueño.',
    // Nobody else can draw it or give the money back.
    ...(raffles.data ?? []).map(
      ({ name, status, numbersSold, numbersReserved }) =>
        status === 'active' &&
        numbersSold + numbersReserved > 0 &&
        `Sortea o cancela antes tu rifa "${name}": ya te compraron números.`,
    ),
    raffles.isError && 'Si tienes una rifa con compradores, sortéala o cancélala antes.',
  ]
    .filter(Boolean)
    .join(' ')
  const deletion = useWrite({
    send: () =>
      orFoundInPlace(
        http.delete(apiPath`/api/profile/${user.id}/delete-account`, {
          confirmation: DELETION_WORD,
        }),
        () => isShutOut(user.id),
      ),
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
    /** What is in the wallets goes with the account, and what others have paid for its raffles. */
    loss,
    isConfirmed: text.trim().toUpperCase() === DELETION_WORD,
    isRunning: deletion.isRunning,
    run: () => {
      const question = [
        'Esta acción desactivará tu cuenta, cerrará tu sesión y anonimizará tus datos de acceso.',
        loss,
        '¿Deseas continuar?',
      ]
      if (window.confirm(question.filter(Boolean).join(' '))) void deletion.run()
    },
  }
}
