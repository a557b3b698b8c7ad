import { useQuery } from '@tanstack/react-query'
import { formatFires } from '@/core/format'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Stat } from '@/ui/Card'
import { Skeleton } from '@/ui/Skeleton'
import { promoterQueries } from './queries'

/** What the promoter earned so far, in total and by where it came from. */
export function Earnings() {
  const { data, isPending } = useQuery(promoterQueries.summary)
  const { total_ruvo_commission, total_ruvo_base, total_ruvo_referral } = data?.summary ?? {}
  const figure = (fires: unknown) =>
    isPending ? <Skeleton className="my-1 h-6 w-28" /> : formatFires(fires)
  return (
    <div className="grid gap-3 sm:grid-cols-3">
      <FailedReads />
      <Stat
        label="Total comisiones Ruvo"
        value={figure(total_ruvo_commission)}
        note="Suma de todas las operaciones donde fuiste Ruvo."
      />
      <Stat
        label="Por tu propia actividad"
        value={figure(total_ruvo_base)}
        note="Comisión base por ser Ruvo (tus propios retiros/envíos/juegos)."
      />
      <Stat
        label="Por tu comunidad"
        value={figure(total_ruvo_referral)}
        note="Comisión generada por usuarios que entraron con tu link."
      />
    </div>
  )
}

/** Figures and lists that failed to load look like nothing earned: this says that they aren't. */
function FailedReads() {
  const reads = [
    useQuery(promoterQueries.summary),
    useQuery(promoterQueries.referrals),
    useQuery(promoterQueries.operations),
  ]
  const failed = reads.filter(({ isError }) => isError)
  if (failed.length === 0) return null
  return (
    <div role="alert" className="sm:col-span-3">
      <Notice tone="warning" title="No pudimos cargar todos tus datos">
        <Button
          look="plain"
          size="small"
          className="-ml-4"
          onClick={() => failed.forEach(({ refetch }) => void refetch())}
        >
          Reintentar
        </Button>
      </Notice>
    </div>
  )
}
