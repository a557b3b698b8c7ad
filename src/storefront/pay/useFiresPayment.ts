import { useNavigate } from 'react-router'
import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import {
  getBackendErrorMessage,
  isOutcomeUnknown,
  showFailure,
  statusOf,
} from '@/core/net/failures'
import type { ReadKey } from '@/core/net/queryClient'
import { useIsHere } from '@/core/screens/useIsHere'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useLateFailure } from '@/core/writes/useLateFailure'
import { toast } from '@/ui/overlays/toast'

const SIGN_IN_OFFER_MS = 8000

export interface FiresPaymentCall<Answer> {
  /** Identifies the bill. A payment without an answer stays open under this name. */
  name: string
  send: () => Promise<Answer>
  /** Reads the bill again. Gives the answer if it is paid, otherwise null. */
  findPaid: () => Promise<Answer | null>
  /** The read that the page shows. */
  queryKey: ReadKey
  success: string
  failure: string
  /** Where the payer returns to after buying Fires or signing in. */
  returnTo: string
  /** Leads to the login when the back end doesn't know the payer, instead of showing an error. */
  asksForLogin?: boolean
  onPaid?: (answer: Answer) => void
  /** Reads the bill again after a failure. */
  readAgain: () => void
}

/** Pays with Fires. Payers with too few are led to buy more, and visitors to sign in. */
export function useFiresPayment<Answer>({
  name,
  send,
  findPaid,
  queryKey,
  success,
  failure,
  returnTo,
  asksForLogin = false,
  onPaid,
  readAgain,
}: FiresPaymentCall<Answer>) {
  const navigate = useNavigate()
  const isHere = useIsHere()
  const sayLate = useLateFailure(name, () => void goTo(returnTo))
  const signIn = () => void navigate(paths.login(returnTo))

  const tell = (error: unknown, _: null, isOpen: boolean) => {
    // The page itself says that the outcome is unknown.
    if (isOutcomeUnknown(error)) return sayLate(isOpen, 'se hizo tu pago')
    if (!isHere()) return showFailure(error, failure)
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

  const payment = useCheckedWrite<null, Answer>({
    name,
    input: () => null,
    send,
    // A bill is paid only once, so any payment that is found is this one.
    find: findPaid,
    movesMoney: true,
    refreshes: [queryKey],
    success,
    failure: null,
    onSuccess: (answer) => isHere() && onPaid?.(answer),
    onFailure: tell,
  })
  const isOpen = payment.open !== undefined
  return {
    ...payment,
    isOpen,
    pay: () => void payment.run(null),
    /** Set once a read has shown that a payment without an answer wasn't made. */
    notMade:
      !isOpen && isOutcomeUnknown(payment.error) && getBackendErrorMessage(payment.error, failure),
  }
}
