/*
 * Runs the deletion of an account and gathers the warnings shown before it. Balance, withdrawals,
 * purchases, stores and raffles each add a sentence to `loss`, which is also part of the last
 * browser prompt. The write sends the confirmation word and, where the outcome has to be looked
 * up, judges by whether the session is still accepted.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatFires } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { HttpFailure, isTokenError } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import type { User } from '@/core/session/user'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { raffleQueries } from '@/raffles/queries'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { payoutQueries } from '@/wallet/payoutQueries'
import { walletQueries } from '@/wallet/queries'

/**
 * Serves twice: the typed text is compared with it, and it is the confirmation in the request.
 */
export const DELETION_WORD = 'ELIMINAR'

export type Deletion = ReturnType<typeof useDeletion>

/** Asked directly, so that a refusal doesn't count as an expired session. */
const isShutOut = (userId: string) =>
  http.get(apiPath`/api/profile/${userId}/stats`, { isDirect: true }).then(
    () => false,
    (error) => error instanceof HttpFailure && isTokenError(error.body?.error),
  )

/**
 * Amounts may arrive as strings, so each is converted before adding: a plain `+` would join "5"
 * and "7" into "57". An empty list gives 0, which hides its warning.
 */
const firesIn = (amounts: readonly (number | string)[]) =>
  amounts.reduce<number>((sum, amount) => sum + toNumber(amount), 0)

/** What is lost with the account although the wallet is empty: withdrawals and purchases under way. */
function useLossUnderWay(userId: string) {
  // While this loads or after it fails, `waiting` is empty and `leaving` is 0. The `isError`
  // sentence below covers the failure, because an unread list doesn't prove that nothing is
  // pending.
  const redeems = useQuery(payoutQueries.redeems)
  // Shares the wallet's query, but without refetching at an interval from here.
  const { data: bought = [] } = useQuery({
    ...walletQueries.awaited(userId),
    refetchInterval: false,
  })
  const waiting = redeems.data?.filter(({ status }) => status === 'pending') ?? []
  const leaving = firesIn(waiting.map(({ fires_amount }) => fires_amount))
  const coming = firesIn(bought.map(({ amount }) => amount))
  return [
    leaving > 0 &&
      `Espera a recibir los ${formatFires(leaving)} que pediste retirar: si los rechazamos, se pierden.`,
    redeems.isError && 'Si pediste un retiro, espera a recibirlo.',
    coming > 0 && `Espera a que lleguen los ${formatFires(coming)} que compraste, o se pierden.`,
  ]
}

export function useDeletion(user: User, onDeleted: () => void) {
  const { leaveDeletedAccount } = useAuth()
  const [text, setText] = useState('')
  const { fires } = useBalance()
  const underWay = useLossUnderWay(user.id)
  const { data: stores = [], isError } = useQuery(staffMembershipsQuery(user.id))
  const raffles = useQuery(raffleQueries.mine)
  // Conditions that don't hold leave `false` in the list, and the filter removes it, so with
  // nothing to lose this is an empty string. Reserved numbers count like sold ones: an active
  // raffle with 0 sold and 2 reserved still warns.
  const loss = [
    fires > 0 && `Tienes ${formatFires(fires)}: retíralos o envíalos antes, o se pierden.`,
    ...underWay,
    ...stores.map(({ role, store_name }) =>
      role === 'owner'
        ? `Retira antes los Fuegos de ${store_name} y termina sus pedidos, o nómbrale otro dueño.`
        : `Cobra antes las comisiones que te deba ${store_name}, o se pierden.`,
    ),
    isError &&
      'Si tienes una tienda, retira antes sus Fuegos y termina sus pedidos, o nómbrale otro dueño.',
    // Nobody else can draw the raffle or return the money.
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
  // `isShutOut` reads the user's stats to tell whether the deletion took effect. Only a refusal
  // with a token error counts as deleted; a normal answer, or a failure such as a lost network,
  // doesn't.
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
    /** What is lost with the account: its Fires, and what others have paid for its raffles. */
    loss,
    isConfirmed: text.trim().toUpperCase() === DELETION_WORD,
    isRunning: deletion.isRunning,
    // Doesn't look at `isConfirmed`, so the caller has to hold the button back until the word
    // matches; " eliminar " does, after trimming and capitals. An empty `loss` is filtered out of
    // the question.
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
