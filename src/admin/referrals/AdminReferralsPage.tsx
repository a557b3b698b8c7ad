/*
 * Lays out the admin page for referrals and starts the reads that several of its cards share. The
 * config, split and statistics reads feed the status line at the top; the statistics also go to
 * the filter card and, once loaded, to the tables and side cards. The two settlement cards get no
 * props and read their own data. The switches' form is held here and handed down, so that two
 * cards can show it.
 */
import { useQuery } from '@tanstack/react-query'
import { formatShortAmount } from '@/core/format'
import { hasFailed, Loaded } from '@/ui/lists/Loaded'
import { TitledCard } from '@/ui/TitledCard'
import { SectionHead } from '../shared/SectionHead'
import { Monitoring } from './Monitoring'
import { PaidBuckets } from './PaidBuckets'
import { referralQueries } from './queries'
import { ReadState } from './ReadState'
import { SettledSources } from './SettledSources'
import { SideCards } from './SideCards'
import { SplitCard, usePot } from './SplitCard'
import { StatisticsTables } from './Statistics'
import { SwitchesCard, useSwitches } from './SwitchesCard'
import { useReferralStats } from './useReferralStats'

/** The referral programme: its rules, its payments and its statistics. */
export function AdminReferralsPage() {
  // This read and the next serve just the status line. The cards use the same query options, so
  // React Query gives them the same cache entry.
  const config = useQuery(referralQueries.config)
  const split = useQuery(referralQueries.split)
  const list = useReferralStats()
  // Called here and not in SwitchesCard, because Distribution needs the same form. Its ACTIVO or
  // INACTIVO follows the `enabled` tick as it stands in the form, even before it is saved.
  const switches = useSwitches()
  return (
    <div className="grid min-w-0 grid-cols-1 gap-4 *:first:-mb-2">
      <SectionHead
        title="Sistema de referidos"
        note={<ReadState reads={[config, split, list.read]} />}
      />
      <Monitoring list={list} />
      <div className="grid grid-cols-1 items-start gap-4 lg:grid-cols-[5fr_4fr]">
        <SplitCard />
        <SwitchesCard {...switches} />
      </div>
      <SettledSources />
      <PaidBuckets />
      {/* A failure is told by the line above, which also offers another try. */}
      {!hasFailed(list.read) && (
        <Loaded read={list.read}>
          {(stats) => (
            <div className="grid grid-cols-1 items-start gap-x-4 gap-y-6 lg:grid-cols-[1fr_20rem]">
              <div className="grid min-w-0 grid-cols-1 gap-6">
                <StatisticsTables of={stats} list={list} />
                <Distribution isOn={switches.form.values.enabled} />
              </div>
              <div className="grid min-w-0 grid-cols-1 gap-4">
                <SideCards of={stats} />
              </div>
            </div>
          )}
        </Loaded>
      )}
    </div>
  )
}

const Distribution = ({ isOn }: { isOn: boolean }) => (
  <TitledCard title="Distribución de referidos (real)">
    <p>
      El reparto de <b>referidos</b> es dinámico y no usa niveles configurables. Se divide el pot (
      {formatShortAmount(usePot())}%) en 50/50 upstream y downstream, incluyendo siempre al actor en
      ambos.
    </p>
    <p className="text-soft">
      Share upstream por miembro = (pot * 50%) / #miembrosUpstream. Share downstream por miembro =
      (pot * 50%) / #miembrosDownstream.
    </p>
    <p>
      Estado sistema:{' '}
      <b className={isOn ? 'text-good' : 'text-bad'}>{isOn ? 'ACTIVO' : 'INACTIVO'}</b>
    </p>
  </TitledCard>
)
