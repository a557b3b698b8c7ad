import { useQuery } from '@tanstack/react-query'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { Notice } from '@/ui/Badge'
import { hasOpenGoals, payoutQueries } from './payoutQueries'

/** Shown where people begin to earn Fires, so that they know the goals before they want to withdraw. */
export function WithdrawalGoalsNotice() {
  const { data: progress } = useQuery(payoutQueries.firstRedeem)
  if (!hasOpenGoals(progress)) return null
  return (
    <Notice>
      Tu primer retiro pide cumplir metas.{' '}
      <Link to={paths.wallet({ tab: 'fires' })} className="font-semibold text-accent underline">
        Míralas en tu billetera.
      </Link>
    </Notice>
  )
}
