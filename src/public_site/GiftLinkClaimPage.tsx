/*
 * Redeems a gift link for a signed-in visitor, without asking for a click. The page first checks
 * that the address has a token, then waits for the session, and sends signed-out visitors to log
 * in with this address as the way back. Once there is a user, Claim posts the token on mounting
 * and ends in a receipt, a refusal, or an offer to retry when the outcome is unknown.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { Navigate, useLocation, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { getBackendErrorMessage, isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { useWrite } from '@/core/writes/useWrite'
import { Button, buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Spinner } from '@/ui/Spinner'
import { Brand } from './pages/Brand'
import { formatQuantity } from './pages/formatQuantity'
import type { GiftLinkClaimResult } from './records'

const FAILURE = 'No se pudo reclamar el regalo'

function GiftCard({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <main className="grid min-h-dvh grid-cols-[minmax(0,26rem)] place-content-center justify-items-center gap-4 p-4">
      <Brand />
      <Card className="grid w-full animate-rise justify-items-center gap-4 p-6 text-center [--rise:20px]">
        <span
          aria-hidden
          className="grid size-32 place-items-center bg-radial from-fire/25 to-70% text-[4rem]"
        >
          🎁
        </span>
        <h1 aria-live="polite" className="text-title text-balance">
          {title}
        </h1>
        {children}
      </Card>
    </main>
  )
}

/** Loads the whole page anew, and with it the balances. */
const ToLobby = ({ look }: { look?: 'quiet' }) => (
  <a href={paths.lobby} className={buttonClass({ look, isWide: true })}>
    Ir al lobby
  </a>
)

/**
 * Stands both for the session check and for the claim in flight, so the visitor sees one unbroken
 * wait.
 */
const Waiting = () => (
  <GiftCard title="Procesando regalo...">
    <Spinner className="text-accent" />
  </GiftCard>
)

function Received({ fires_received, coins_received, gift }: GiftLinkClaimResult) {
  // The keys are the words printed after each amount. A currency that is zero is dropped: 50 fires
  // and 0 coins give one sentence, about "fuegos". With neither, the line stays empty.
  const amounts = Object.entries({ fuegos: fires_received, monedas: coins_received })
    .filter(([, amount]) => toNumber(amount) > 0)
    .map(([currency, amount]) => `Has recibido ${formatQuantity(amount)} ${currency}.`)
  return (
    <GiftCard title="Regalo recibido">
      <p className="text-section text-fire">{amounts.join(' ')}</p>
      {gift?.message && (
        <p className="w-full rounded-field bg-raised p-4 wrap-anywhere whitespace-pre-line">
          {gift.message}
        </p>
      )}
      <p className="text-soft">
        Tu regalo ya fue acreditado a tu cuenta. Revisa tu buzón de mensajes para más detalles.
      </p>
      <ToLobby />
    </GiftCard>
  )
}

function Claim({ token }: { token: string }) {
  const [result, setResult] = useState<GiftLinkClaimResult>()
  // Sent again without harm: the back end pays a link only once to each person.
  const { run, error } = useWrite({
    send: () => http.post<GiftLinkClaimResult | undefined>('/api/gifts/links/claim', { token }),
    refreshes: { nothingBecause: 'the way on is a whole page load' },
    success: 'Regalo acreditado',
    failure: null,
    // An answer without a body must still count as success. Left undefined, it would fail the `if
    // (result)` test below and the spinner would never end; an empty object passes it.
    onSuccess: (answer) => setResult(answer ?? {}),
    // A notice appears only for a definite refusal. An unknown outcome gets its own card below,
    // since calling it a failure could be untrue.
    onFailure: (failure) => !isOutcomeUnknown(failure) && showFailure(failure, FAILURE),
  })
  // Lets the effect call the current `run` without listing it as a dependency, where a new
  // function identity would post the claim again.
  const claim = useEffectEvent(() => void run())
  useEffect(() => claim(), [])

  if (result) return <Received {...result} />
  // Also covers the first render, before the effect has sent anything.
  if (!error) return <Waiting />
  if (!isOutcomeUnknown(error)) {
    return (
      <GiftCard title={getBackendErrorMessage(error, FAILURE)}>
        <ToLobby look="quiet" />
      </GiftCard>
    )
  }
  return (
    <GiftCard title="No llegó la respuesta">
      <p className="text-soft">
        Puede que el regalo ya esté en tu cuenta. Reintenta con confianza: se acredita una sola vez.
      </p>
      <Button isWide onClick={() => void run()}>
        Reintentar
      </Button>
    </GiftCard>
  )
}

export function GiftLinkClaimPage() {
  const { token } = useParams()
  const { pathname, search } = useLocation()
  const { user, loading } = useAuth()
  if (!token) return <GiftCard title="Link de regalo inválido." />
  // The key remounts Claim when the token changes. Otherwise the old result would stay on screen,
  // and the mount-only effect would not send the new token.
  if (user) return <Claim key={token} token={token} />
  // A missing user means little until loading ends; redirecting earlier would send signed-in
  // visitors to the login. `replace` keeps this address out of the history, where Back would only
  // redirect again.
  return loading ? <Waiting /> : <Navigate replace to={paths.login(pathname + search)} />
}
