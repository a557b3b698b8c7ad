/*
 * Lays out the promoter's page: the role read from the session picks the sentence under the title
 * and decides whether the sections below it are mounted. The sections take no props, so nothing
 * passes through here from one to another.
 */
import { useAuth } from '@/core/session/session'
import { ChainCommissions } from './promoter/ChainCommissions'
import { Earnings } from './promoter/Earnings'
import { InvitedPeople } from './promoter/InvitedPeople'
import { InviteLink } from './promoter/InviteLink'
import { CommissionsByType, LatestOperations } from './promoter/Operations'
import { WithdrawalGoalsNotice } from './WithdrawalGoalsNotice'

/** A promoter's view of the Ruvo programme. Administrators without the role see none. */
export function RuvoPanel() {
  const { hasRole } = useAuth()
  // Tested once and used twice, so the sentence and the sections can't disagree. Without the role
  // the sections aren't rendered, and no query or effect inside them starts.
  const isPromoter = hasRole('ruvo')
  return (
    <div className="grid gap-8">
      <header>
        <h1 className="text-title">Panel Ruvo</h1>
        <p className="mt-1 text-soft">
          {isPromoter
            ? 'Resumen de tus comisiones generadas en TarvoQOR.'
            : 'Actualmente tu cuenta no tiene asignado el rol de Ruvo.'}
        </p>
      </header>
      {isPromoter && (
        <>
          <WithdrawalGoalsNotice />
          <Earnings />
          <InviteLink />
          <InvitedPeople />
          <ChainCommissions />
          <div className="grid items-start gap-8 lg:grid-cols-[1fr_2fr]">
            <CommissionsByType />
            <LatestOperations />
          </div>
        </>
      )}
    </div>
  )
}
