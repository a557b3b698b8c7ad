/*
 * Shows where a user's identity check stands and, when papers are needed, the form to send them.
 * `stageOf` turns the status read from the server into one of four stages, and the stage decides
 * what is drawn, whether the picked pictures are kept and whether news leads to another read. The
 * pictures live in `submission`, which the caller owns, so they aren't lost when the form is taken
 * off the screen.
 */
import { useQuery } from '@tanstack/react-query'
import { Clock, RefreshCw, ShieldCheck, ShieldX } from 'lucide-react'
import { type ReactNode, useEffect, useEffectEvent } from 'react'
import { formatDate } from '@/core/format'
import { SupportLink } from '@/core/links/SupportLink'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { PageSpinner } from '@/ui/Spinner'
import { AutomaticChecks } from './AutomaticChecks'
import { KycUploadForm } from './KycUploadForm'
import { kycStatusQuery } from './queries'
import { stageOf } from './rules'
import type { Submission } from './useSubmission'

/** Sends a user's identity papers to be reviewed, and shows the result. */
export function KycVerificationPanel({ submission }: { submission: Submission }) {
  const { refreshUser } = useAuth()
  const read = useQuery(kycStatusQuery)
  // Without data the status is an empty object, for which `stageOf` gives 'start'. After a read
  // that brought nothing, the user therefore sees the empty form.
  const status = read.data ?? {}
  const { kyc_level, verification } = status
  // A 'verified' submission alone isn't enough: with `kyc_level` 0 the stage is 'start', and the
  // form is offered again.
  const stage = stageOf(status)
  // While the first read is pending the stage is 'start', so this is true and the effect below
  // doesn't drop pictures before the answer is known.
  const needsPapers = stage === 'rejected' || stage === 'start'
  // `forget` is a new function on each render. As an effect event it is called in its newest form
  // without being a dependency, so the effect runs only when `needsPapers` changes.
  const forget = useEffectEvent(submission.forget)
  // The papers were sent from another device, so the pictures here are dropped.
  useEffect(() => {
    // `forget` does nothing during an upload, so a stage that changes meanwhile can't take away
    // pictures that are still being sent.
    if (!needsPapers) forget()
  }, [needsPapers])
  // The user is refreshed alongside and not waited for. Only the status read is returned, so a
  // caller that waits does so for that alone.
  const reload = () => {
    // An approval also changes the badge beside the name.
    void refreshUser()
    return read.refetch()
  }
  // A message tells the decision, also about papers that were sent from another device.
  useRefetchOnNews({ refetch: async () => stage !== 'verified' && reload() })
  // A repeated read shows the spinner only while papers are in process, which makes a press on
  // "Actualizar estado" visible. It also unmounts AutomaticChecks, so that component can't keep
  // local state across a refetch. In the other stages the page stays in place during a refetch.
  if (read.isPending || (read.isFetching && stage === 'inProcess')) return <PageSpinner />

  return (
    <div className="grid gap-4">
      {stage === 'verified' && (
        <Outcome colour="text-good" icon={<ShieldCheck />} title="Identidad verificada">
          <p>
            Tu identidad ha sido confirmada. Nivel de verificación:{' '}
            <b className="text-ink">{kyc_level}</b>
          </p>
          {verification?.reviewed_at && (
            <p className="text-note">Verificado el {formatDate(verification.reviewed_at)}</p>
          )}
        </Outcome>
      )}
      {stage === 'inProcess' && verification && (
        <>
          <Outcome colour="text-coin" icon={<Clock />} title="Verificación en proceso">
            Hemos recibido tus documentos y estamos revisando tu identidad. Esto puede tomar hasta
            24 horas. ¿Tarda más? <SupportLink />
          </Outcome>
          <AutomaticChecks verification={verification} />
          <Button look="quiet" icon={<RefreshCw />} onClick={() => void reload()}>
            Actualizar estado
          </Button>
        </>
      )}
      {stage === 'rejected' && (
        <Outcome colour="text-bad" icon={<ShieldX />} title="Verificación rechazada">
          <p className="wrap-anywhere">
            Motivo:{' '}
            <span className="text-bad">{verification?.rejection_reason || 'No especificado'}</span>
          </p>
          <p>Puedes corregir los documentos y volver a intentarlo.</p>
        </Outcome>
      )}
      {stage === 'start' && (
        <Notice title="Verifica tu identidad">
          <p className="text-soft">
            Sube una foto de tu cédula y una selfie. Esta verificación es necesaria para acceder a
            funciones como retiros y transporte como conductor.
          </p>
        </Notice>
      )}
      {needsPapers && <KycUploadForm submission={submission} />}
    </div>
  )
}

/**
 * The layout shared by the three decided or waiting stages. The stage 'start' uses a Notice
 * instead.
 */
function Outcome({
  colour,
  icon,
  title,
  children,
}: {
  /**
   * A text colour class. It is set on the circle, and the icon inside inherits it.
   */
  colour: string
  /**
   * Passed without a size, because the circle gives its direct child one through `*:size-8`.
   */
  icon: ReactNode
  title: string
  children: ReactNode
}) {
  return (
    <div className="grid justify-items-center gap-2 py-2 text-center">
      <span className={cx('tint grid size-16 place-items-center rounded-full *:size-8', colour)}>
        {icon}
      </span>
      <h3 className="text-section">{title}</h3>
      <div className="grid max-w-sm gap-1 text-soft">{children}</div>
    </div>
  )
}
