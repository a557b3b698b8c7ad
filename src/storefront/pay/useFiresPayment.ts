import type { QueryKey } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { toast } from '@/ui/toast'
import { getBackendErrorMessage, showFailure, statusOf } from '@/core/failures'
import { paths } from '@/core/paths'
import { useWrite } from '@/core/useWrite'
import { BALANCE_READS } from '@/wallet/queries'

const SIGN_IN_OFFER_MS = 8000

export interface FiresPaymentCall<Answer> {
  send: () => Promise<Answer>
  /** The read that shows whether it is paid. */
  queryKey: QueryKey
  success: string
  failure: string
  /** Where the payer comes back to after buying Fires or signing in. */
  returnTo: string
  /** Leads to the login whom the back end doesn't know, instead of telling them. */
  asksForLogin?: boolean
  onPaid?: (answer: Answer) => void
  /** Looks up how it stands after a failure. */
  readAgain: () => void
}

/** Pays with Fires, and leads on whoever has too few or isn't signed in. */
export function useFiresPayment<Answer>({
  send,
  queryKey,
  success,
  failure,
  returnTo,
  asksForLogin = false,
  onPaid,
  readAgain,
}: FiresPaymentCall<Answer>) {
  const navigate = useNavigate()
  const signIn = () => void navigate(paths.login(returnTo))

  const tell = (error: unknown) => {
    const text = getBackendErrorMessage(error, failure)
    if (text.toLowerCase().includes('fuegos insuficiente')) {
      toast.error('No tienes Fuegos suficientes para completar este pago.')
      void navigate(paths.wallet({ tab: 'fires', open: 'buy', returnTo }))
    } else if (statusOf(error) !== 401) {
      showFailure(error, failure)
      readAgain()
    } else if (asksForLogin) {
      signIn()
    } else {
      const action = { label: 'Iniciar sesión', onClick: signIn }
      toast.error(text, { action, duration: SIGN_IN_OFFER_MS })
      readAgain()
    }
  }

  const { run, isRunning } = useWrite({
    send,
    refreshes: [...BALANCE_READS, queryKey],
    refreshesUser: true,
    success,
    failure: null,
    onSuccess: onPaid,
    onFailure: tell,
  })
  return { pay: () => void run(), isPaying: isRunning }
}
